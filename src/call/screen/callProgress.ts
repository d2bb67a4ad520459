/*
 * The usual way through the stages of a call:
 *
 *   checking → calling → pausing → endedWithMinutesLeft (the screen closes)
 *                                → minutesUsedUp → (purchase) → calling
 *   checking → noMinutes → (purchase) → calling
 *   checking → waitingForPress or microphoneRefused → (press) → checking
 */

/** The steps from opening the call screen to the end of the call. */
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
  /**
   * The call has reached its time limit. The app is fetching the remaining call minutes. After
   * that, the stage is "endedWithMinutesLeft" or "minutesUsedUp".
   */
  | 'pausing'
  /**
   * The call has ended, for example at the server's maximum length, but the user still has call
   * minutes. The screen closes.
   */
  | 'endedWithMinutesLeft'
  /** The user had no call minutes before the call. */
  | 'noMinutes'
  /** The user has no call minutes left after the call. */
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
  /** `minutes` is undefined if the request has failed and there is no estimate. */
  | { type: 'minutesFetched'; minutes: number | undefined }
  | { type: 'minutesPurchased'; minutes: number }
  | { type: 'timeLimitReached'; wasDisconnected: boolean };

export function callProgressReducer(
  state: CallProgressState,
  event: CallProgressEvent,
): CallProgressState {
  switch (event.type) {
    case 'callPressed':
      return { ...state, stage: 'checking' };
    case 'microphoneRefused':
      return { ...state, stage: 'microphoneRefused' };
    case 'minutesFetched':
      return chooseCallStageByMinutesLeft(state, event.minutes);
    case 'minutesPurchased':
      return { ...state, stage: 'calling', minutes: event.minutes };
    case 'timeLimitReached':
      return { ...state, stage: 'pausing', wasDisconnected: event.wasDisconnected };
  }
}

/**
 * Chooses the next stage of the call after the app has fetched the user's call minutes. `minutes`
 * is undefined if their number is unknown.
 */
function chooseCallStageByMinutesLeft(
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
      return { ...state, stage: minutes ? 'endedWithMinutesLeft' : 'minutesUsedUp' };
    case 'calling':
      // After a purchase, `state.minutes` contains only the purchased minutes. The fetched
      // `minutes` also include the minutes that the user had before, so use the higher number.
      return { ...state, minutes: Math.max(state.minutes, minutes ?? 0) };
    default:
      return state;
  }
}
