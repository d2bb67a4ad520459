export { AudioControls } from './AudioControls';
export { trtcService } from './trtcService';
