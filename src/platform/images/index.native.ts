export { cropToJpeg, getPixelSize, redrawAsPng, releaseImage, resizeToJpeg } from './nativeImages';
export type { DrawnImage, DrawnPicture } from './drawnPicture';
export { pickImages } from './pickImages';
export type * from './types';
