import type { ComponentType } from 'react';
import {
  FacebookLogo,
  GlobeIcon,
  InstagramLogo,
  PersonIcon,
  PuzzleIcon,
  ThreadsLogo,
  TikTokLogo,
} from './sourceIcons';

export interface SourceOption {
  value: string;
  text: string;
  Icon: ComponentType<{ isSelected: boolean }>;
  /** The placeholder of the text field for details. By default, the name of the option. */
  placeholder?: string;
}

/** The answers to "Where did you hear of the app?" */
export const OPTIONS: SourceOption[] = [
  { value: 'instagram', text: 'Instagram', Icon: InstagramLogo, placeholder: '填写帖子链接' },
  { value: 'facebook', text: 'Facebook', Icon: FacebookLogo, placeholder: '填写帖子链接' },
  { value: 'tiktok', text: 'TikTok', Icon: TikTokLogo, placeholder: '填写视频链接' },
  { value: 'threads', text: 'Threads', Icon: ThreadsLogo, placeholder: '填写帖子链接' },
  { value: 'friend', text: 'Friend', Icon: PersonIcon, placeholder: '填写朋友昵称' },
  { value: 'appstore', text: 'AppStore', Icon: GlobeIcon },
  { value: 'other', text: 'Others', Icon: PuzzleIcon, placeholder: '请描述你是从哪里知道的' },
];
