const isNonEmptyString = (value: unknown): value is string =>
  typeof value === 'string' && value !== '';

interface RoleBackgroundCandidates {
  backgrounds?: readonly unknown[] | null;
  /** The only background of older roles, which lack `backgrounds`. */
  background?: unknown;
  avatar?: unknown;
}

/**
 * Returns the images to show behind a role's profile: `backgrounds`, or else only `background`, or
 * else only `avatar`.
 */
export function resolveBackgrounds({
  backgrounds,
  background,
  avatar,
}: RoleBackgroundCandidates): string[] {
  const images = backgrounds?.filter(isNonEmptyString) ?? [];
  return images.length > 0 ? images : [background, avatar].filter(isNonEmptyString).slice(0, 1);
}
