import type { ComponentType } from 'react';
import {
  FacebookLogo,
  InstagramLogo,
  PersonSign,
  PuzzleSign,
  ThreadsLogo,
  TikTokLogo,
  WorldSign,
} from './sourceIcons';

export interface SourceOption {
  value: string;
  text: string;
  Icon: ComponentType<{ isOnColor: boolean }>;
  /** What the user can add. */
  placeholder?: string;
}

/** Where somebody may have heard of the app. */
export const OPTIONS: SourceOption[] = [
  { value: 'instagram', text: 'Instagram', Icon: InstagramLogo, placeholder: '填写帖子链接' },
  { value: 'facebook', text: 'Facebook', Icon: FacebookLogo, placeholder: '填写帖子链接' },
  { value: 'tiktok', text: 'TikTok', Icon: TikTokLogo, placeholder: '填写视频链接' },
  { value: 'threads', text: 'Threads', Icon: ThreadsLogo, placeholder: '填写帖子链接' },
  { value: 'friend', text: 'Friend', Icon: PersonSign, placeholder: '填写朋友昵称' },
  { value: 'appstore', text: 'AppStore', Icon: WorldSign },
  { value: 'other', text: 'Others', Icon: PuzzleSign, placeholder: '请描述你是从哪里知道的' },
];
