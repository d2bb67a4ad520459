export { nativeFiles as files } from './nativeFiles';
export type { FileInfo, FileStore, FormFile } from './types';
