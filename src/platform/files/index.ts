export { browserFiles as files } from './browserFiles';
export type { FileInfo, FileStore, FormFile } from './types';
