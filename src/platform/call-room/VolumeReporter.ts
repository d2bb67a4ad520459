import type { CallRoomListener } from './types';

/** Listeners recognise the user's own volume by the empty id. */
const LOCAL_USER_ID = '';

interface VolumeMeter {
  /** Returns the user's maximum volume since the previous reading, from 0 to 100. */
  takeLocalUserVolume: () => number;
  /** Returns the volume of the role's voice, or undefined if the device cannot measure it. */
  getRoleVolume: () => number | undefined;
}

/** Regularly reports how loud each member of the call is, with `onUserVoiceVolume` events. */
export class VolumeReporter {
  private timer?: ReturnType<typeof setInterval>;

  constructor(
    private readonly volumeMeter: VolumeMeter,
    /** The ids of the other members of the call. The caller changes this set during the call. */
    private readonly memberIds: ReadonlySet<string>,
    private readonly notify: CallRoomListener,
  ) {}

  /** Starts to send events, or changes the interval. */
  start(intervalMs: number): void {
    this.stop();
    this.timer = setInterval(() => this.report(), intervalMs);
  }

  stop(): void {
    clearInterval(this.timer);
  }

  private report(): void {
    const volumes = [{ userId: LOCAL_USER_ID, volume: this.volumeMeter.takeLocalUserVolume() }];
    const roleVolume = this.volumeMeter.getRoleVolume();
    if (roleVolume !== undefined) {
      this.memberIds.forEach((userId) => volumes.push({ userId, volume: roleVolume }));
    }
    this.notify('onUserVoiceVolume', { userVolumes: volumes });
  }
}
