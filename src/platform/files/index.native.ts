export { nativeFileStore as files } from './nativeFileStore';
export type { FileInfo, FileStore, FormFile } from './types';
