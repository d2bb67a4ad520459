import { isWeb } from '@/platform/device';
import type { MetadataFreeImageUri } from '@/platform/images';
import { CropModal } from '@/ui/crop/CropModal';
import { AvatarCropEditor } from './AvatarCropEditor';

interface AvatarCropModalProps {
  /** The picked photo. If it is null, the modal is closed. */
  uri: string | null;
  /** Called when the user cancels. Must open the album again. */
  onBackToAlbum: () => void;
  /**
   * Called when the user presses Escape in a browser. Must not open the album again, because
   * browsers block file choosers after this key.
   */
  onEscape: () => void;
  onConfirm: (uri: MetadataFreeImageUri) => void;
}

export const AvatarCropModal = ({ onBackToAlbum, onEscape, ...modal }: AvatarCropModalProps) => (
  <CropModal {...modal} onRequestClose={isWeb ? onEscape : onBackToAlbum}>
    {(editor) => <AvatarCropEditor {...editor} onCancel={onBackToAlbum} />}
  </CropModal>
);
