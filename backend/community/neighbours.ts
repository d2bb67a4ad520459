import type { Locale } from '../http/texts';
import { communityTexts, fictionalUserIds } from './texts';
import type { FictionalUserId } from './texts';

const getLowercaseNameParts = (name: string) => name.toLowerCase().split(/[\s,]+/);

/**
 * Whether both names have a part in common, such as "Mika Tan" and "Mika". Chinese, Japanese and
 * Korean names have no spaces between their parts, so check whether `fictionalUserName` contains
 * the role's name.
 */
const isNameTooSimilarToRoleName = (fictionalUserName: string, role: string): boolean =>
  getLowercaseNameParts(role).some((word) =>
    /^[a-z]/.test(word)
      ? getLowercaseNameParts(fictionalUserName).includes(word)
      : word.length > 1 && fictionalUserName.includes(word),
  );

/**
 * Returns the names of the fictional users in a role's community. Replaces names that are too
 * similar to the role's name.
 */
export function getFictionalUserNames(
  locale: Locale,
  role: string,
): Record<FictionalUserId, string> {
  const { names, substituteNames } = communityTexts[locale];
  const unusedNames = [...substituteNames];
  const entries = fictionalUserIds.map((id) => {
    const name = (isNameTooSimilarToRoleName(names[id], role) && unusedNames.shift()) || names[id];
    return [id, name] as const;
  });
  return Object.fromEntries(entries) as Record<FictionalUserId, string>;
}
