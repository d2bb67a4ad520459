export { getPixelSize, resizeToJpeg } from './nativeImages';
export { pickImages } from './pickImages';
export type { PickedImage, PickOptions, PixelSize, TargetSize } from './types';
