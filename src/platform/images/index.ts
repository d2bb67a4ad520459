export { cropToJpeg, getPixelSize, redrawAsPng, releaseImage, resizeToJpeg } from './canvasImages';
export { pickImages } from './pickImages';
export type * from './types';
