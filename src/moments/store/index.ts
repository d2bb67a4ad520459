export { processImageUnderstanding, resumePendingImageUnderstanding } from './imageUnderstanding';
export { forgetMomentPicture, keepMomentPicture, toMomentPictureUri } from './keepPicture';
export { addMoment, changeMoment, deleteMoment, findMoment } from './momentList';
export { useMoments } from './useMoments';
