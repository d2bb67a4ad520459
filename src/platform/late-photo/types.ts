import type { PickedImage } from '../images/types';

export type LatePhoto = Pick<PickedImage, 'uri' | 'mimeType' | 'fileSize'>;
