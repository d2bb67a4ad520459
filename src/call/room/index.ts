export { CallAudioController } from './CallAudioController';
export { trtcService } from './trtcService';
