-- SpecialSkill.xml names the function for each special skill.

function UseSpecialSkill(skill)
    SpecialSkill.doSpecialSkill(skill)
end

function Ride()
    Mount.CallMount()
end
