export { deleteMomentWithToast } from './momentActions';
export { useMomentActionSheets } from './useMomentActionSheets';
