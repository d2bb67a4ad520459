import type { ShareResult } from '@/platform/share';

/** What the names of apps and activities contain, tried in this order. */
const CHANNELS: [name: RegExp, channel: string][] = [
  [/copy|pasteboard|clipboard/, 'save_link'],
  [/facebook|messenger/, 'fb/messenger'],
  [/threads/, 'threads'],
  [/instagram/, 'ins'],
  [/twitter|tweet|atebits|\.x\.|\.x$/, 'x'],
  [/line/, 'line'],
];

/** Where a text was shared to, as analytics names it. */
export const mapShareChannel = (identifier = ''): string | undefined =>
  CHANNELS.find(([name]) => name.test(identifier.toLowerCase()))?.[1];

/** Some sheets call themselves dismissed although the user has chosen an app in them. */
export const isShareTargetPicked = ({ isShared, target }: ShareResult): boolean =>
  isShared || !!target;
