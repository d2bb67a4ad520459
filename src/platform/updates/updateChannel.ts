import Constants from 'expo-constants';
import * as Updates from 'expo-updates';
import { createQueue } from '../queue';

const CHANNEL_HEADER = 'expo-channel-name';
/**
 * The request headers of the build. `expo-updates` can only replace all headers at once, so each
 * change must include these headers.
 */
const builtInRequestHeaders: Record<string, string> =
  Constants.expoConfig?.updates?.requestHeaders ?? {};

/** The channel that the app was built for. */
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

/** Runs one request at a time, because all requests use the same headers. */
const enqueue = createQueue();

/**
 * Runs `work` with another update channel, and then returns to the previous channel, unless
 * `shouldKeepChannel` returns true for the result. If the app is closed during `work`, it also uses
 * the other channel after the next start. Without a channel, uses the current one.
 */
export const runOnUpdateChannel = <Result>(
  channel: string | undefined,
  work: () => Promise<Result>,
  shouldKeepChannel: (result: Result) => boolean = () => false,
): Promise<Result> =>
  enqueue(async () => {
    if (channel === undefined || channel === currentChannel) return work();
    try {
      setUpdateRequestChannel(channel);
      const result = await work();
      if (shouldKeepChannel(result)) currentChannel = channel;
      return result;
    } finally {
      setUpdateRequestChannel(currentChannel);
    }
  });

/**
 * Switches back to the channel that the app was built for. Returns whether the channel has changed.
 * Restart the app in this case. The restart also ends a request that may still be running, so this
 * function does not wait in the queue.
 */
export function resetUpdateChannel(): boolean {
  if (currentChannel === defaultUpdateChannel) return false;
  setUpdateRequestChannel(defaultUpdateChannel);
  currentChannel = defaultUpdateChannel;
  return true;
}
