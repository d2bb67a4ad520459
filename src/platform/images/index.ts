export { getPixelSize, resizeToJpeg } from './canvasImages';
export { pickImages } from './pickImages';
export type { PickedImage, PickOptions, PixelSize, TargetSize } from './types';
