export { cropToJpeg, getPixelSize, releaseImage, resizeToJpeg } from './canvasImages';
export { pickImages } from './pickImages';
export type * from './types';
