export { BubbleSliceFrame } from './BubbleSliceFrame';
export {
  BUBBLE_CODE_TO_THEME,
  isUserWhiteTextTheme,
  THEME_TO_BUBBLE_CODE_FOLDER,
  type BubbleThemeKey,
} from './bubbleThemes';
export { DeepSeaGradientFrame } from './DeepSeaGradientFrame';
export { getBubbleSlices, type BubbleSide, type BubbleSlices } from './getBubbleSlices';
export { NineSliceImage } from './NineSliceImage';
export { preloadBubbles } from './preloadBubbles';
export {
  READ_RECEIPT_CODE_TO_STYLE,
  resolveReadReceiptStyleFromCode,
  type ReadReceiptStyleKey,
} from './readReceiptStyles';
