export { processImageUnderstanding, resumePendingImageUnderstanding } from './imageUnderstanding';
export { deleteUnusedImage, saveMomentImage, getMomentImageUri } from './momentImages';
export { saveLastPostCopy, restoreLostPost } from './lastPost';
export { addMoment, updateMoment, deleteMoment, findMoment } from './momentList';
export { addMissingImageSize, getImageSize, appendSizeToUrl } from './imageSize';
export { useMoments } from './useMoments';
