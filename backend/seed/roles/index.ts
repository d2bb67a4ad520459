import type { Locale } from '../../http/texts';
import { englishRoles } from './en';
import type { DemoRole } from './role';
import { chineseRoles } from './zhTW';

/** The roles that a new account begins with. */
export const rolesFor = (locale: Locale): DemoRole[] =>
  locale === 'zh-TW' ? chineseRoles : englishRoles;
