/*
 * Transposes between the columns of glm and the three rows of a bone; the fourth row is dropped
 * and comes back as 0, 0, 0, 1.
 */
#include "engine/scene/animation/qzBoneMatrix.h"

#include <glm/matrix.hpp>

namespace QZ3D
{
qzBoneMatrix ToBoneMatrix(const glm::mat4& matrix)
{
    glm::mat4 columns = glm::transpose(matrix);
    return {{columns[0], columns[1], columns[2]}};
}

glm::mat4 ToMatrix(const qzBoneMatrix& bone)
{
    return glm::transpose(glm::mat4(bone.Rows[0], bone.Rows[1], bone.Rows[2], glm::vec4(0.0f, 0.0f, 0.0f, 1.0f)));
}
}
