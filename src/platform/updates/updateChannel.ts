import * as Updates from 'expo-updates';
import { createTaskQueue } from '../queue';
import { builtInConfig } from './builtInConfig';
import { storedUpdateState } from './storedUpdateState';

/*
 * `expo-updates` sends the update channel in a header. If the app changes the header, the library
 * keeps the change after a restart. So this file changes it only for a single request, unless the
 * app stays on the new channel.
 */

const CHANNEL_HEADER = 'expo-channel-name';
/**
 * The headers that this build sends when it checks for updates. `expo-updates` can only replace all
 * headers at once, so each change must include these headers.
 */
const builtInRequestHeaders = builtInConfig.updates?.requestHeaders ?? {};

/** The update channel of this build. The server offers separate updates for each channel. */
export const defaultUpdateChannel = builtInRequestHeaders[CHANNEL_HEADER] ?? '';

function setUpdateRequestChannel(channel: string): void {
  const headers =
    channel === defaultUpdateChannel
      ? null
      : { ...builtInRequestHeaders, [CHANNEL_HEADER]: channel };
  Updates.setUpdateRequestHeadersOverride(headers);
}

/**
 * Returns the current channel. If the app was closed while it was checking another channel for
 * updates, `expo-updates` has stored that channel, so this function first switches back.
 */
function restoreUpdateChannel(): string {
  const { channelBeforeCheck } = storedUpdateState.read();
  if (channelBeforeCheck === undefined || !Updates.isEnabled) return Updates.channel ?? '';
  setUpdateRequestChannel(channelBeforeCheck);
  storedUpdateState.update({ channelBeforeCheck: undefined });
  return channelBeforeCheck;
}

/**
 * The current channel. Do not use `Updates.channel`, which does not change until the app restarts.
 */
let currentChannel = restoreUpdateChannel();
export const getCurrentUpdateChannel = (): string => currentChannel;

/**
 * Sends one update request after another. All requests share the header with the channel, so a
 * second request would change the channel of the first.
 */
const enqueue = createTaskQueue();

async function requestFromChannel<Result>(
  channel: string,
  request: () => Promise<Result>,
): Promise<Result> {
  try {
    setUpdateRequestChannel(channel);
    return await request();
  } finally {
    setUpdateRequestChannel(currentChannel);
  }
}

/** Checks for an update, by default in the current channel. Does not change the current channel. */
export const checkForUpdateInChannel = <Result>(
  channel: string | undefined,
  check: () => Promise<Result>,
): Promise<Result> =>
  enqueue(async () => {
    if (channel === undefined || channel === currentChannel) return check();
    // If the app is closed during the check, its next start returns to this channel.
    storedUpdateState.update({ channelBeforeCheck: currentChannel });
    try {
      return await requestFromChannel(channel, check);
    } finally {
      storedUpdateState.update({ channelBeforeCheck: undefined });
    }
  });

/**
 * Downloads an update from `channel`, by default from the current channel. `channel` becomes the
 * current channel if `download` resolves to true. The same happens if the app is closed during the
 * download, because `expo-updates` has already stored `channel`.
 */
export const downloadFromUpdateChannel = (
  channel: string | undefined,
  download: () => Promise<boolean>,
): Promise<boolean> =>
  enqueue(async () => {
    if (channel === undefined || channel === currentChannel) return download();
    return requestFromChannel(channel, async () => {
      const isDownloaded = await download();
      if (isDownloaded) currentChannel = channel;
      return isDownloaded;
    });
  });

/**
 * Switches back to the channel that the app was built for. Returns whether the channel has changed.
 * If so, restart the app immediately, because a running download could change the channel again.
 */
export function resetUpdateChannel(): boolean {
  if (currentChannel === defaultUpdateChannel) return false;
  setUpdateRequestChannel(defaultUpdateChannel);
  currentChannel = defaultUpdateChannel;
  // If the app is checking another channel at this moment, `channelBeforeCheck` contains the old
  // channel, which the next start would restore. Clear it, so that the next start uses the default
  // channel.
  storedUpdateState.update({ channelBeforeCheck: undefined });
  return true;
}
