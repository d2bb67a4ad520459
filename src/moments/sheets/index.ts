export { deleteMomentWithToast } from './momentActions';
export { useMomentSheets } from './useMomentSheets';
