export { processImageUnderstanding, resumePendingImageUnderstanding } from './imageUnderstanding';
export { deleteMomentImageIfUnused, getMomentImageUri } from './momentImages';
export { backUpLatestMoment, restoreLatestMoment } from './latestMomentBackup';
export { addMoment, updateMoment, deleteMoment, findMoment } from './momentList';
export { addMissingImageSize, getImageSize, appendSizeToUrl } from './imageSize';
export { useMoments } from './useMoments';
