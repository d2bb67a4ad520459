export { removeMoment } from './momentActions';
export { useMomentSheets } from './useMomentSheets';
