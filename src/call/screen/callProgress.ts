/** The steps from opening the call screen to the end of the call. */
export type CallStage =
  /**
   * The user has to press the call button, because the browser blocks sound until then, or because
   * the call minutes could not be fetched.
   */
  | 'waitingForPress'
  /** The user has not allowed the microphone. Pressing the call button asks again. */
  | 'microphoneRefused'
  /** The app requests the microphone and fetches the call minutes. */
  | 'checking'
  /** The call is being set up or running. */
  | 'calling'
  /**
   * The call has reached its time limit. The app fetches the remaining call minutes, and then
   * continues with "timeUp" or "minutesUsedUp".
   */
  | 'pausing'
  /**
   * The call has reached its time limit, but the user still has call minutes. The screen closes.
   */
  | 'timeUp'
  /** The user had no call minutes before the call. */
  | 'noMinutes'
  /** The call has used up the last call minutes. */
  | 'minutesUsedUp';

export interface CallProgressState {
  stage: CallStage;
  /** How many minutes the user can talk in this call. */
  minutes: number;
  /** Whether there was no connection when the call reached its time limit. */
  wasDisconnected: boolean;
}

type CallProgressEvent =
  | { type: 'callPressed' }
  | { type: 'microphoneRefused' }
  /** `minutes` is undefined if the request has failed and there is no earlier value. */
  | { type: 'minutesFetched'; minutes: number | undefined }
  | { type: 'minutesPurchased'; minutes: number }
  | { type: 'timeLimitReached'; wasDisconnected: boolean };

export function reduceCallProgress(
  state: CallProgressState,
  event: CallProgressEvent,
): CallProgressState {
  switch (event.type) {
    case 'callPressed':
      return { ...state, stage: 'checking' };
    case 'microphoneRefused':
      return { ...state, stage: 'microphoneRefused' };
    case 'minutesFetched':
      return applyFetchedMinutes(state, event.minutes);
    case 'minutesPurchased':
      return { ...state, stage: 'calling', minutes: event.minutes };
    case 'timeLimitReached':
      return { ...state, stage: 'pausing', wasDisconnected: event.wasDisconnected };
  }
}

/**
 * Continues or ends the call according to the available call minutes. The stage may have changed
 * while the minutes were being fetched.
 */
function applyFetchedMinutes(
  state: CallProgressState,
  minutes: number | undefined,
): CallProgressState {
  switch (state.stage) {
    case 'checking':
      if (minutes === undefined) return { ...state, stage: 'waitingForPress' };
      return minutes > 0
        ? { ...state, stage: 'calling', minutes }
        : { ...state, stage: 'noMinutes' };
    case 'noMinutes':
    case 'minutesUsedUp':
      return minutes ? { ...state, stage: 'calling', minutes } : state;
    case 'pausing':
      // If the number of minutes is unknown, offer to buy more, instead of closing the screen.
      return { ...state, stage: minutes ? 'timeUp' : 'minutesUsedUp' };
    case 'calling':
      // Use the higher number. After a purchase, the fetched minutes include those that the user
      // already had.
      return { ...state, minutes: Math.max(state.minutes, minutes ?? 0) };
    default:
      return state;
  }
}
