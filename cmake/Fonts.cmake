# The fonts ship with the game, because players may not have them installed.
set(font_folder /usr/share/fonts CACHE PATH "Where the fonts of the packages in ./setup are installed")
file(COPY
  ${font_folder}/truetype/comfortaa/Comfortaa-Regular.ttf
  ${font_folder}/truetype/comfortaa/Comfortaa-Bold.ttf
  ${font_folder}/truetype/noto/NotoSans-Regular.ttf
  ${font_folder}/truetype/noto/NotoSans-Bold.ttf
  ${font_folder}/truetype/noto/NotoSansThai-Regular.ttf
  ${font_folder}/truetype/noto/NotoSansThai-Bold.ttf
  ${font_folder}/truetype/noto/NotoSansDevanagari-Regular.ttf
  ${font_folder}/truetype/noto/NotoSansDevanagari-Bold.ttf
  ${font_folder}/opentype/noto/NotoSansCJK-Regular.ttc
  ${font_folder}/opentype/noto/NotoSansCJK-Bold.ttc
  DESTINATION ${PROJECT_BINARY_DIR}/content/fonts)
