export { browserFileStore as files } from './browserFileStore';
export type { FileInfo, FileStore, FormFile } from './types';
