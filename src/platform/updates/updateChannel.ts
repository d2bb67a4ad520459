import Constants from 'expo-constants';
import * as Updates from 'expo-updates';

const CHANNEL_HEADER = 'expo-channel-name';
/** `expo-updates` replaces all request headers at once, so each change repeats those of the build. */
const buildHeaders: Record<string, string> = Constants.expoConfig?.updates?.requestHeaders ?? {};

/** The channel that the app was built for. */
export const defaultChannel = buildHeaders[CHANNEL_HEADER] ?? '';

/** `Updates.channel` does not change before the next start, so track the channel here. */
let currentChannel = Updates.channel ?? '';
export const getCurrentChannel = (): string => currentChannel;

function setRequestChannel(channel: string): void {
  const headers =
    channel === defaultChannel ? null : { ...buildHeaders, [CHANNEL_HEADER]: channel };
  Updates.setUpdateRequestHeadersOverride(headers);
}

/**
 * Runs `work` while requests for updates go to another channel. The app returns to its channel
 * afterwards, unless `shouldKeepChannel` returns true for the result. This is necessary because
 * `expo-updates` stores the channel for later starts.
 */
export async function runOnChannel<Result>(
  channel: string | undefined,
  work: () => Promise<Result>,
  shouldKeepChannel: (result: Result) => boolean = () => false,
): Promise<Result> {
  if (channel === undefined || channel === currentChannel) return work();
  try {
    setRequestChannel(channel);
    const result = await work();
    if (shouldKeepChannel(result)) currentChannel = channel;
    return result;
  } finally {
    setRequestChannel(currentChannel);
  }
}

/** Returns to the default channel. Returns false if the app already used it. */
export function resetChannel(): boolean {
  if (currentChannel === defaultChannel) return false;
  setRequestChannel(defaultChannel);
  currentChannel = defaultChannel;
  return true;
}
