import type { PickedImage } from '../images/types';

export type RecoveredPhoto = Pick<PickedImage, 'uri' | 'mimeType' | 'fileSize'>;
