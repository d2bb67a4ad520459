import { useWindowDimensions } from 'react-native';
import { ShapeCropEditor, type ShapeCropEditorProps } from '@/ui/crop/ShapeCropEditor';
import { useAppWidth } from '@/ui/kit';
import { getRoleBackgroundFrame } from './backgroundFrame';

/** Crops a photo to the aspect ratio of the screen, for a role's background. */
export const PhotoCropEditor = (
  editor: Pick<ShapeCropEditorProps, 'uri' | 'onClose' | 'onConfirm'>,
) => (
  <ShapeCropEditor
    {...editor}
    shape={getRoleBackgroundFrame(useAppWidth(), useWindowDimensions().height)}
  />
);
