Plain = { name = "Plain", path = "./Fonts/MainFont.ttf", size = 10, flag = 0 }
