export { deleteMomentWithToast } from './momentActions';
export { MomentActionSheets } from './MomentActionSheets';
export { openCommentField, openCommentOptions, openMomentOptions } from './openMomentSheets';
