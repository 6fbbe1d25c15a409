export const useOneLine = (_text?: string | number) => ({
  numberOfLines: 1,
  adjustsFontSizeToFit: true,
  minimumFontScale: 0.5,
})
