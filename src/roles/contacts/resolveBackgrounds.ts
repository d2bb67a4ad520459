const isPicture = (value: unknown): value is string => typeof value === 'string' && value !== '';

interface RolePictures {
  backgrounds?: readonly unknown[] | null;
  /** The only background of older roles. */
  background?: unknown;
  avatar?: unknown;
}

/** Returns the images behind a role's profile: its backgrounds, or else a single other image. */
export function resolveBackgrounds({ backgrounds, background, avatar }: RolePictures): string[] {
  const pictures = backgrounds?.filter(isPicture) ?? [];
  return pictures.length > 0 ? pictures : [background, avatar].filter(isPicture).slice(0, 1);
}
