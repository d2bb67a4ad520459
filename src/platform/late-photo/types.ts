import type { PickedImage } from '../images/types';

/**
 * Derived from `PickedImage`, so the types of these fields follow it.
 */
export type PhotoPickedBeforeAppRestart = Pick<PickedImage, 'uri' | 'mimeType' | 'fileSize'>;
