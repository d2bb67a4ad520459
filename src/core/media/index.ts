import './showPhotoLoading';

export { compressImage, compressLargeImage } from './compressLargeImage';
export { getExtension } from './getExtension';
export { getAssetFileBytes, getImageDimensions, getImageSize } from './imageSize';
export { canAiReadImage } from './canAiReadImage';
export { checkLocalImage, resolveImageUri, saveToLocalFile } from './localFiles';
export { moveCompressedImageToTarget } from './moveCompressedImageToTarget';
export { processImage } from './processImage';
export {
  isReadableImage,
  INVALID_IMAGE_TEXT,
  copyPhotoWithoutMetadata,
} from './copyPhotoWithoutMetadata';

// These names are part of the documented interface. The functions have better names above.
export { canAiReadImage as isAllowedUnderstandImage } from './canAiReadImage';
export { resolveImageUri as getLocalFilePrefix } from './localFiles';
