/**
 * The current stage of the call screen. The usual order of the stages:
 *
 *   checking → calling → pausing → noMinutes → (purchase) → calling
 *                                → (the screen closes, if the user still has call minutes)
 *   checking → noMinutes → (purchase) → calling
 *   checking → waitingForPress or microphoneRefused → (press) → checking
 */
export type CallProgress =
  /**
   * The user has to press the call button. Either the browser blocks sound until the press, or the
   * call minutes could not be fetched.
   */
  | { stage: 'waitingForPress' }
  /** When the user presses the call button, the app asks again for access to the microphone. */
  | { stage: 'microphoneRefused' }
  /** The app asks for access to the microphone, and fetches the call minutes. */
  | { stage: 'checking' }
  /** The call is being set up or running. `minutes` is how long the user can talk in this call. */
  | { stage: 'calling'; minutes: number }
  /** The call has reached its time limit. The app is fetching the remaining call minutes. */
  | { stage: 'pausing' }
  /** The user can buy call minutes. `callId` is the `sessionId` of the call that used them up. */
  | { stage: 'noMinutes'; callId?: string };
