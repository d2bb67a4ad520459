import type { Locale } from '../../http/texts';
import { en } from './en';
import { id } from './id';
import { ja } from './ja';
import { ko } from './ko';
import type { CommunityScenes } from './parseActions';
import { zhTW } from './zhTW';

export * from './parseActions';

export const communityScenes: Record<Locale, CommunityScenes> = { en, 'zh-TW': zhTW, id, ja, ko };
