import { isWeb } from '@/platform/device';
import type { DrawnPicture } from '@/platform/images';
import { CropModal } from '@/ui/crop/CropModal';
import { AvatarCropEditor } from './AvatarCropEditor';

interface AvatarCropModalProps {
  /** The picked picture. Without one the editor slides away. */
  uri: string | null;
  onCancel: () => void;
  /** Leaves, where a browser would refuse what follows a cancel: it asks for a press. */
  onClose: () => void;
  /** The editor has slid away; only phones of Apple tell. */
  onClosed: () => void;
  onConfirm: (uri: DrawnPicture) => void;
}

/** The editor of a role's face. */
export const AvatarCropModal = ({ onCancel, onClose, ...modal }: AvatarCropModalProps) => (
  <CropModal {...modal} onRequestClose={isWeb ? onClose : onCancel}>
    {(editor) => <AvatarCropEditor {...editor} onCancel={onCancel} />}
  </CropModal>
);
