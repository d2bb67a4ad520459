export { removeMoment } from './changes';
export { useMomentSheets } from './useMomentSheets';
