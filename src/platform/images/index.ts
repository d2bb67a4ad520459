export { cropToJpeg, getPixelSize, releaseImage, resizeToJpeg } from './canvasImages';
export { pickImages } from './pickImages';
export type {
  CroppedImage,
  CropOptions,
  PickedImage,
  PickOptions,
  PixelArea,
  PixelSize,
  TargetSize,
} from './types';
