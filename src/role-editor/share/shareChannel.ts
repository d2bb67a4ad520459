import type { ShareResult } from '@/platform/share';

/** Patterns for the names of apps and share activities. The first matching pattern counts. */
const CHANNEL_PATTERNS: [name: RegExp, channel: string][] = [
  [/copy|pasteboard|clipboard/, 'save_link'],
  [/facebook|messenger/, 'fb/messenger'],
  [/threads/, 'threads'],
  [/instagram/, 'ins'],
  [/twitter|tweet|atebits|\.x\.|\.x$/, 'x'],
  [/line/, 'line'],
];

/** Returns the name that analytics uses for the app to which a text was shared. */
export const mapShareChannel = (identifier = ''): string | undefined =>
  CHANNEL_PATTERNS.find(([name]) => name.test(identifier.toLowerCase()))?.[1];

/**
 * Whether the user has chosen an app in the share sheet. Some share sheets report `isShared: false`
 * although the user has chosen an app.
 */
export const isShareTargetPicked = ({ isShared, target }: ShareResult): boolean =>
  isShared || !!target;
