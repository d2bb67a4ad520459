import './showComingPhoto';

export { compressImage, processImage } from './compressImage';
export { getExtension } from './getExtension';
export { getAssetFileBytes, getImageDimensions, getImageSize } from './imageSize';
export { isAllowedUnderstandImage } from './isAllowedUnderstandImage';
export { checkLocalImage, getLocalFilePrefix, saveToLocalFile } from './localFiles';
export { moveCompressedImageToTarget } from './moveCompressedImageToTarget';
export { isPicture, NOT_A_PICTURE, redrawPhoto } from './redrawPhoto';
