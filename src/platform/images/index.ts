export {
  cropToJpeg,
  getSizeInPixels,
  redrawAsPng,
  releaseImage,
  resizeToJpeg,
} from './browserImages';
export type { RedrawnImage, RedrawnImageUri } from './redrawnImage';
export { pickImages } from './pickImages';
export type * from './types';
