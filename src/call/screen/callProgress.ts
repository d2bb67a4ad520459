/**
 * The current stage of the call screen. The usual orders of stages:
 *
 *   checking → calling → pausing → endedWithMinutesLeft (the screen closes)
 *                                → minutesUsedUp → (purchase) → calling
 *   checking → noMinutes → (purchase) → calling
 *   checking → waitingForPress or microphoneRefused → (press) → checking
 */
export type CallProgress =
  | { stage: Exclude<CallStage, 'calling'> }
  /** `minutes` is how long the user can talk in this call. */
  | { stage: 'calling'; minutes: number };

export type CallStage =
  /**
   * The user has to press the call button. Either the browser blocks sound until the press, or the
   * call minutes could not be fetched.
   */
  | 'waitingForPress'
  /**
   * The user has refused access to the microphone. When the user presses the call button, the app
   * asks again.
   */
  | 'microphoneRefused'
  /** The app asks for access to the microphone, and fetches the call minutes. */
  | 'checking'
  /** The call is being set up or running. */
  | 'calling'
  /** The call has reached its time limit. The app is fetching the remaining call minutes. */
  | 'pausing'
  /** The call has ended at the server's maximum length, but the user still has call minutes. */
  | 'endedWithMinutesLeft'
  /** The call has ended because the connection was lost, and the user still has call minutes. */
  | 'disconnectedWithMinutesLeft'
  /** The user had no call minutes before the call. */
  | 'noMinutes'
  /** The user has no call minutes left after the call. */
  | 'minutesUsedUp';

export const needsCallMinutes = ({ stage }: CallProgress): boolean =>
  stage === 'noMinutes' || stage === 'minutesUsedUp';
