import type { Locale } from '../../http/texts';
import { en } from './en';
import { id } from './id';
import { ja } from './ja';
import { ko } from './ko';
import type { CommunityLines } from './parseLines';
import { zhTW } from './zhTW';

export * from './parseLines';

export const communityLines: Record<Locale, CommunityLines> = { en, 'zh-TW': zhTW, id, ja, ko };
