/*
 * Holds at most one call for each user id and looks calls up by user, by room credentials or by
 * sound. The callback given to a new call takes it out of the map, which is why start deals with
 * the previous call before it stores the next.
 */
import type { RoomParams } from '@/platform/call-room';
import type { Context } from '../context';
import { countCallMinutes } from '../economy/callMinutes';
import { ApiError } from '../http/errors';
import { createCallVoice } from '../speech/callVoice';
import { Call, endings } from './Call';
import type { CallSettings } from './Call';

/** The calls under way. Each user has one: another begins by ending it. */
export class Calls {
  private readonly running = new Map<string, Call>();
  private readonly speak;

  constructor(private readonly context: Context) {
    this.speak = createCallVoice(process.env, context.log);
  }

  start(userId: string, settings: CallSettings): Call {
    this.running.get(userId)?.end(endings.byServer);
    // The previous call is over even when this throws, so a user without minutes is left with no
    // call.
    if (countCallMinutes(this.context, userId) <= 0) {
      throw new ApiError(402, 'NoCallMinutes', { toast: 'callMinutesUsed' });
    }
    const call = new Call(this.context, userId, settings, this.speak, () =>
      this.running.delete(userId),
    );
    this.running.set(userId, call);
    return call;
  }

  /** The user's own call, if it is still under way. */
  find = (userId: string): Call | undefined => this.running.get(userId);

  /** The call whose room somebody may enter. */
  findRoom = ({ userId, userSig, roomId }: RoomParams): Call | undefined =>
    [...this.running.values()].find(
      ({ session }) =>
        session.userSig === userSig && session.uid === userId && session.roomId === roomId,
    );

  /**
   * Takes only the sound's id, so it asks the calls in turn and stops at the first that has it.
   */
  findSound(id: string): Buffer | undefined {
    for (const { mouth } of this.running.values()) {
      const sound = mouth.findSound(id);
      if (sound) return sound;
    }
    return undefined;
  }

  close(): void {
    for (const call of this.running.values()) call.end(endings.byServer);
  }
}
