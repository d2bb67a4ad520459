export { cropToJpeg, getPixelSize, releaseImage, resizeToJpeg } from './nativeImages';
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
