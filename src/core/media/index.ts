import './showPhotoLoading';

export { compressImage } from './compressImage';
export { getExtension } from './getExtension';
export { getAssetFileBytes, getImageDimensions, getImageSize } from './imageSize';
export { isAllowedUnderstandImage } from './isAllowedUnderstandImage';
export { checkLocalImage, getLocalFilePrefix, saveToLocalFile } from './localFiles';
export { moveCompressedImageToTarget } from './moveCompressedImageToTarget';
export { processImage } from './processImage';
export {
  isReadableImage,
  INVALID_IMAGE_TEXT,
  copyPhotoWithoutMetadata,
} from './copyPhotoWithoutMetadata';
