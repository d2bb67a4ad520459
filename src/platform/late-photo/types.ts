import type { PickedImage } from '../images/types';

export type PhotoPickedBeforeRestart = Pick<PickedImage, 'uri' | 'mimeType' | 'fileSize'>;
