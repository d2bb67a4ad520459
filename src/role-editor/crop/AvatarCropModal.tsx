import { isWeb } from '@/platform/device';
import type { RedrawnImageUri } from '@/platform/images';
import { CropModal } from '@/ui/crop/CropModal';
import { AvatarCropEditor } from './AvatarCropEditor';

interface AvatarCropModalProps {
  /** The picked photo. Null closes the modal. */
  uri: string | null;
  onCancel: () => void;
  /**
   * Called when the user closes the modal with the Escape key of a browser. Does not return to the
   * album, unlike `onCancel`, because browsers only open it after a press.
   */
  onClose: () => void;
  /** Called when the closing animation has ended, on iOS only. */
  onClosed: () => void;
  onConfirm: (uri: RedrawnImageUri) => void;
}

export const AvatarCropModal = ({ onCancel, onClose, ...modal }: AvatarCropModalProps) => (
  <CropModal {...modal} onRequestClose={isWeb ? onClose : onCancel}>
    {(editor) => <AvatarCropEditor {...editor} onCancel={onCancel} />}
  </CropModal>
);
