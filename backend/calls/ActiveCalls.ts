/*
 * Keeps the running calls in a map by user id, and ends, finds or replaces them there. A call
 * removes itself through the callback it gets in start, so the map holds no ended calls. All calls
 * share one speech synthesizer.
 */
import type { CallRoomParams } from '@/platform/call-room';
import type { BackendContext } from '../context';
import { getRemainingCallMinutes } from '../economy/callMinutes';
import { ApiError } from '../http/errors';
import { createCallSpeechSynthesizer } from '../speech/callVoice';
import { Call, callEndReasons } from './Call';
import type { CallSettings } from './Call';

/**
 * The active calls. Each user has at most one call: starting another call ends the previous one.
 */
export class ActiveCalls {
  private readonly activeCalls = new Map<string, Call>();
  private readonly speak;

  constructor(private readonly context: BackendContext) {
    this.speak = createCallSpeechSynthesizer(process.env, context.log);
  }

  start(userId: string, settings: CallSettings): Call {
    // Must come before the balance is read and the new call is stored: ending charges the minutes
    // begun so far, and its callback deletes whatever call is stored under this user id.
    this.activeCalls.get(userId)?.end(callEndReasons.byServer);
    if (getRemainingCallMinutes(this.context, userId) <= 0) {
      throw new ApiError(402, 'NoCallMinutes', { toast: 'callMinutesUsed' });
    }
    const call = new Call(this.context, userId, settings, this.speak, () =>
      this.activeCalls.delete(userId),
    );
    this.activeCalls.set(userId, call);
    return call;
  }

  findByUser = (userId: string): Call | undefined => this.activeCalls.get(userId);

  /**
   * Searches all calls because session.uid is a random id made for the call, not the key of the
   * map.
   */
  findByCredentials = ({ userId, userSig, roomId }: CallRoomParams): Call | undefined =>
    [...this.activeCalls.values()].find(
      ({ session }) =>
        session.userSig === userSig && session.uid === userId && session.roomId === roomId,
    );

  findSound(id: string): Buffer | undefined {
    for (const { player } of this.activeCalls.values()) {
      const sound = player.findSound(id);
      if (sound) return sound;
    }
    return undefined;
  }

  close(): void {
    for (const call of this.activeCalls.values()) call.end(callEndReasons.byServer);
  }
}
