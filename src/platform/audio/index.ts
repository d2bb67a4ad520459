export { createAudioPlayer } from './createAudioPlayer';
export { createAudioRecorder } from './createAudioRecorder';
export { endAudioMode, deviceMicrophone, setAudioMode } from './device';
export {
  checkLocalFileExists,
  deleteLocalFile,
  downloadFile,
  getAudioPathname,
  getTtsPathName,
} from './soundFiles';
export type {
  AudioMode,
  AudioPlayer,
  AudioRecorder,
  PlayerOptions,
  PlayerState,
  RecorderState,
  Recording,
} from './types';
export { useAudioPlayer } from './useAudioPlayer';
export { useVoiceClipPlayer } from './useVoiceClipPlayer';
export { voicePlaybackChannel } from './voicePlaybackChannel';
