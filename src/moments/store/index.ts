export { processImageUnderstanding, resumePendingImageUnderstanding } from './imageUnderstanding';
export { forgetMomentPicture, keepMomentPicture, toMomentPictureUri } from './keepPicture';
export { keepPost, restoreLostPost } from './lastPost';
export { addMoment, changeMoment, deleteMoment, findMoment } from './momentList';
export { keepPictureSize, readPictureSize, withPictureSize } from './pictureSize';
export { useMoments } from './useMoments';
