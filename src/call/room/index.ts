export { trtcService } from './trtcService';
