export { deleteMomentWithToast } from './momentActions';
export { usePostActionSheets } from './usePostActionSheets';
