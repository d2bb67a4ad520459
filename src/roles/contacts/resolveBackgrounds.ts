const isNonEmptyString = (value: unknown): value is string =>
  typeof value === 'string' && value !== '';

interface RoleBackgroundCandidates {
  backgrounds?: readonly unknown[] | null;
  /** The only background of older roles, which lack `backgrounds`. */
  background?: unknown;
  avatar?: unknown;
}

/**
 * Returns the images behind a role's profile: the role's backgrounds or, if there are none, the
 * single background of older roles or the avatar.
 */
export function resolveBackgrounds({
  backgrounds,
  background,
  avatar,
}: RoleBackgroundCandidates): string[] {
  const images = backgrounds?.filter(isNonEmptyString) ?? [];
  return images.length > 0 ? images : [background, avatar].filter(isNonEmptyString).slice(0, 1);
}
