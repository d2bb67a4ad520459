export {
  cropToJpeg,
  getSizeInPixels,
  convertToMetadataFreePng,
  revokeBrowserImageUrl,
  resizeToJpeg,
} from './browserImages';
export type { MetadataFreeImage, MetadataFreeImageUri } from './redrawnImage';
export { pickImages } from './pickImages';
export type * from './types';
