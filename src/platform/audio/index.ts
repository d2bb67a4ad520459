export { createAudioPlayer } from './createAudioPlayer';
export { endAudioMode, deviceMicrophone, setAudioMode } from './device';
export { checkLocalFileExists, deleteSoundFile, downloadSound } from './soundFiles';
export { getSoundPath, getSpeechPath } from './soundPaths';
// Export these functions under their names in the documented interface.
export { deleteSoundFile as deleteLocalFile, downloadSound as downloadFile } from './soundFiles';
export { getSoundPath as getAudioPathname, getSpeechPath as getTtsPathName } from './soundPaths';
export type {
  AudioMode,
  AudioPlayer,
  PlayerOptions,
  PlayerState,
  Recording,
  RunningRecording,
} from './types';
export { startRecording } from './startRecording';
export { useAudioPlayer } from './useAudioPlayer';
export { useVoiceClipPlayer } from './useVoiceClipPlayer';
export { voicePlaybackChannel } from './voicePlaybackChannel';
