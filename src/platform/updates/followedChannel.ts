import Constants from 'expo-constants';
import * as Updates from 'expo-updates';

const HEADER = 'expo-channel-name';
/** The library takes no others than those of the build, and replaces all of them at once. */
const builtHeaders: Record<string, string> = Constants.expoConfig?.updates?.requestHeaders ?? {};

export const defaultChannel = builtHeaders[HEADER] ?? '';

/** The library itself names the running bundle's channel until the next start. */
let followed = Updates.channel ?? '';
export const getFollowedChannel = (): string => followed;

const sendHeaders = (channel: string): void =>
  Updates.setUpdateRequestHeadersOverride(
    channel === defaultChannel ? null : { ...builtHeaders, [HEADER]: channel },
  );

/**
 * Asks the server for another channel. The library remembers each change over a restart, so the
 * old channel comes back unless the work brings something that `stays`.
 */
export async function onChannel<Result>(
  channel: string | undefined,
  work: () => Promise<Result>,
  stays: (result: Result) => boolean = () => false,
): Promise<Result> {
  if (channel === undefined || channel === followed) return work();
  try {
    sendHeaders(channel);
    const result = await work();
    if (stays(result)) followed = channel;
    return result;
  } finally {
    sendHeaders(followed);
  }
}

export function resetChannel(): boolean {
  if (followed === defaultChannel) return false;
  sendHeaders(defaultChannel);
  followed = defaultChannel;
  return true;
}
