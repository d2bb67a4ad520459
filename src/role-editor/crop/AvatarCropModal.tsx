import { isWeb } from '@/platform/device';
import type { RedrawnImageUri } from '@/platform/images';
import { CropModal } from '@/ui/crop/CropModal';
import { AvatarCropEditor } from './AvatarCropEditor';

interface AvatarCropModalProps {
  /** The picked photo. If it is null, the modal is closed. */
  uri: string | null;
  onCancel: () => void;
  /**
   * Called when the user closes the modal with the Escape key of a browser. Unlike `onCancel`, this
   * must not return to the album, because browsers open their file chooser only after a press.
   */
  onClose: () => void;
  /** Called after the closing animation, only on iOS. */
  onClosed: () => void;
  onConfirm: (uri: RedrawnImageUri) => void;
}

export const AvatarCropModal = ({ onCancel, onClose, ...modal }: AvatarCropModalProps) => (
  <CropModal {...modal} onRequestClose={isWeb ? onClose : onCancel}>
    {(editor) => <AvatarCropEditor {...editor} onCancel={onCancel} />}
  </CropModal>
);
