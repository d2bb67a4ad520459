import { voicePlaybackChannel } from '../audio';
import type { CreateCallRoom, RoomListener } from './types';
import { Visit, type Wishes } from './Visit';
import { ROOM_PATH } from './wire';

const toRoomUrl = (backendUrl: string): string =>
  (backendUrl || location.origin).replace(/^http/, 'ws').replace(/\/$/, '') + ROOM_PATH;

export const createCallRoom: CreateCallRoom = (backendUrl) => {
  const wishes: Wishes = { isMuted: false, isOnLoudspeaker: false, volume: 100 };
  let listener: RoomListener | undefined;
  let visit: Visit | undefined;
  const tell: RoomListener = (event, params) => listener?.(event, params);

  return {
    registerListener(next) {
      listener = next;
    },
    unRegisterAllListener() {
      listener = undefined;
    },
    async enterRoom(params) {
      visit?.leave();
      voicePlaybackChannel.stopAll();
      visit = new Visit(toRoomUrl(backendUrl), params, wishes, tell);
    },
    startLocalAudio: async () => visit?.startAudio(),
    async muteLocalAudio(muted) {
      wishes.isMuted = muted;
    },
    async setAudioRoute(toSpeaker) {
      await visit?.route(toSpeaker);
      wishes.isOnLoudspeaker = toSpeaker;
    },
    async setAudioPlayoutVolume(volume) {
      wishes.volume = volume;
      visit?.setVolume();
    },
    enableAudioVolumeEvaluation: async (intervalMs) => visit?.reportVolumes(intervalMs),
    async sendCustomCmdMsg(cmdId, message) {
      if (!visit?.send({ type: 'command', cmdId, message })) throw new Error('Not in a room');
    },
    async exitRoom() {
      if (visit?.leave()) tell('onExitRoom', { reason: 0 });
    },
    destroy() {
      visit?.leave();
      listener = undefined;
    },
  };
};
