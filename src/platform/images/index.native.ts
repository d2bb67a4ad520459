export { cropToJpeg, getPixelSize, redrawAsPng, releaseImage, resizeToJpeg } from './nativeImages';
export { pickImages } from './pickImages';
export type * from './types';
