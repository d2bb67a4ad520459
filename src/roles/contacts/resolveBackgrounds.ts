const isPicture = (value: unknown): value is string => typeof value === 'string' && value !== '';

interface RolePictures {
  backgrounds?: readonly unknown[] | null;
  /** Older roles have just one. */
  background?: unknown;
  avatar?: unknown;
}

/** The pictures that a role shows behind its profile. Its avatar stands in for missing ones. */
export function resolveBackgrounds({ backgrounds, background, avatar }: RolePictures): string[] {
  const pictures = backgrounds?.filter(isPicture) ?? [];
  return pictures.length > 0 ? pictures : [background, avatar].filter(isPicture).slice(0, 1);
}
