export { cropToJpeg, getPixelSize, releaseImage, resizeToJpeg } from './nativeImages';
export { pickImages } from './pickImages';
export type * from './types';
