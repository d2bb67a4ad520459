import type { ComponentType } from 'react';
import {
  FacebookLogo,
  GlobeIcon,
  InstagramLogo,
  PersonIcon,
  PuzzleIcon,
  ThreadsLogo,
  TikTokLogo,
} from './referralSourceIcons';

export interface ReferralSourceOption {
  value: string;
  text: string;
  Icon: ComponentType<{ isSelected: boolean }>;
  /** The kind of text that the user can enter as details. */
  details: 'link' | 'description';
  /** The placeholder of the text field for details. By default, the name of the option. */
  placeholder?: string;
}

/** The answers to "Where did you hear of the app?" */
export const OPTIONS: ReferralSourceOption[] = [
  {
    value: 'instagram',
    text: 'Instagram',
    Icon: InstagramLogo,
    details: 'link',
    placeholder: '填写帖子链接',
  },
  {
    value: 'facebook',
    text: 'Facebook',
    Icon: FacebookLogo,
    details: 'link',
    placeholder: '填写帖子链接',
  },
  {
    value: 'tiktok',
    text: 'TikTok',
    Icon: TikTokLogo,
    details: 'link',
    placeholder: '填写视频链接',
  },
  {
    value: 'threads',
    text: 'Threads',
    Icon: ThreadsLogo,
    details: 'link',
    placeholder: '填写帖子链接',
  },
  {
    value: 'friend',
    text: 'Friend',
    Icon: PersonIcon,
    details: 'description',
    placeholder: '填写朋友昵称',
  },
  { value: 'appstore', text: 'AppStore', Icon: GlobeIcon, details: 'link' },
  {
    value: 'other',
    text: 'Others',
    Icon: PuzzleIcon,
    details: 'description',
    placeholder: '请描述你是从哪里知道的',
  },
];
