export {
  cropToJpeg,
  getSizeInPixels,
  convertToMetadataFreePng,
  revokeBrowserImageUrl,
  resizeToJpeg,
} from './nativeImages';
export type { MetadataFreeImage, MetadataFreeImageUri } from './redrawnImage';
export { pickImages } from './pickImages';
export type * from './types';
