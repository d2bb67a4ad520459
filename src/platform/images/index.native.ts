export {
  cropToJpeg,
  getSizeInPixels,
  redrawAsPng,
  releaseImage,
  resizeToJpeg,
} from './nativeImages';
export type { RedrawnImage, RedrawnImageUri } from './redrawnImage';
export { pickImages } from './pickImages';
export type * from './types';
