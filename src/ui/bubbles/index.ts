export { BubbleSliceFrame } from './BubbleSliceFrame';
export {
  BUBBLE_CODE_TO_THEME,
  isUserWhiteTextTheme,
  THEME_TO_BUBBLE_CODE_FOLDER,
  type BubbleThemeKey,
} from './bubbleThemes';
export { DeepSeaGradientFrame } from './DeepSeaGradientFrame';
export { getBubbleSlices, type BubbleSenderType, type BubbleSlices } from './getBubbleSlices';
export { NineSliceImage } from './NineSliceImage';
export { preloadBubbleImagesInBrowsers } from './preloadBubbleImagesInBrowsers';
export {
  READ_RECEIPT_CODE_TO_STYLE,
  resolveReadReceiptStyleFromCode,
  type ReadReceiptStyleKey,
} from './readReceiptStyles';
