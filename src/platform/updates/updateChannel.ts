import Constants from 'expo-constants';
import * as Updates from 'expo-updates';
import { createTaskQueue } from '../queue';

const CHANNEL_HEADER = 'expo-channel-name';
/**
 * The headers that this build sends when it checks for updates. `expo-updates` can only replace all
 * headers at once, so each change must include these headers.
 */
const builtInRequestHeaders: Record<string, string> =
  Constants.expoConfig?.updates?.requestHeaders ?? {};

/** The update channel of this build. The server offers separate updates for each channel. */
export const defaultUpdateChannel = builtInRequestHeaders[CHANNEL_HEADER] ?? '';

/**
 * The current channel. `Updates.channel` cannot be used, because it does not change before the next
 * start.
 */
let currentChannel = Updates.channel ?? '';
export const getCurrentUpdateChannel = (): string => currentChannel;

function setUpdateRequestChannel(channel: string): void {
  const headers =
    channel === defaultUpdateChannel
      ? null
      : { ...builtInRequestHeaders, [CHANNEL_HEADER]: channel };
  Updates.setUpdateRequestHeadersOverride(headers);
}

/**
 * Sends one update request after another. All requests share the header with the channel, so a
 * second request would change the channel of the first.
 */
const enqueue = createTaskQueue();

/**
 * Calls `requestUpdate` with another update channel, and then switches back to the previous
 * channel. Keeps the new channel if `shouldKeepChannel` returns true, or if the app is closed
 * during the request.
 */
export const runUpdateRequestOnChannel = <Result>(
  channel: string | undefined,
  requestUpdate: () => Promise<Result>,
  shouldKeepChannel: (result: Result) => boolean = () => false,
): Promise<Result> =>
  enqueue(async () => {
    if (channel === undefined || channel === currentChannel) return requestUpdate();
    try {
      setUpdateRequestChannel(channel);
      const result = await requestUpdate();
      if (shouldKeepChannel(result)) currentChannel = channel;
      return result;
    } finally {
      setUpdateRequestChannel(currentChannel);
    }
  });

/**
 * Switches back to the channel that the app was built for. Returns whether the channel has changed.
 * In that case, restart the app, which also ends requests that still use the old channel.
 */
export function resetUpdateChannel(): boolean {
  if (currentChannel === defaultUpdateChannel) return false;
  setUpdateRequestChannel(defaultUpdateChannel);
  currentChannel = defaultUpdateChannel;
  return true;
}
