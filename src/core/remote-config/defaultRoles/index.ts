import { settings } from '@/platform/settings';
import type { AppLanguage } from '../../i18n';
import { en } from './en';
import { ind } from './ind';
import { ja } from './ja';
import { ko } from './ko';
import type { DefaultRoleId, DefaultRoleTexts, RoleSeed } from './types';
import { zhTW } from './zhTW';

export type { RoleSeed } from './types';

const TEXTS: Record<AppLanguage, DefaultRoleTexts> = { 'zh-TW': zhTW, en, ind, ja, ko };

type Manner = Pick<RoleSeed, 'status' | 'isBusy' | 'msgRange'>;

const MANNERS: Record<DefaultRoleId, Manner> = {
  ai_105: { status: 'online', isBusy: false, msgRange: [1, 6] },
  ai_106: { status: 'online', isBusy: false, msgRange: [1, 8] },
  ai_107: { status: 'away', isBusy: false, msgRange: [1, 5] },
  ai_108: { status: 'online', isBusy: false, msgRange: [1, 10] },
  ai_109: { status: 'do-not-disturb', isBusy: true, msgRange: [1, 4] },
};

/** The roles that a new user meets when the configuration cannot be read. */
export const getBuiltInContacts = (language: AppLanguage): RoleSeed[] =>
  (Object.keys(MANNERS) as DefaultRoleId[]).map((id) => ({
    id,
    ...TEXTS[language][id],
    gender: 'male',
    avatar: `${settings.storageUrl}roles/${id}.png`,
    memoryCount: 10,
    blocked: false,
    ...MANNERS[id],
  }));
