import { Fragment, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { MetadataFreeImageUri } from '@/platform/images';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { MAX_APP_WIDTH, OverlayModal, Toaster } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

interface CropCallback {
  /** Receives the cropped image. In browsers, the receiver must revoke its URL. */
  onConfirm: (uri: MetadataFreeImageUri) => void;
}

interface CropModalProps extends CropCallback {
  /** The picked image. If it is null, the editor closes. */
  uri: string | null;
  onRequestClose: () => void;
  children: (editor: CropCallback & { uri: string }) => ReactNode;
}

/** Shows the editor for a picked image in a full-screen modal. */
export function CropModal({ uri, onRequestClose, onConfirm, children }: CropModalProps) {
  const { t } = useTranslation();
  /**
   * The last picked image. The editor still shows it during the closing animation, when `uri` is
   * already null.
   */
  const [lastUri, setLastUri] = useState(uri);
  if (uri && uri !== lastUri) setLastUri(uri);
  const isOpen = uri !== null;

  const editorCallbacks = useStableCallbacks<CropCallback>({
    onConfirm(cropped) {
      // Ignore presses on the editor's button during the closing animation.
      if (isOpen) onConfirm(cropped);
    },
  });

  return (
    <OverlayModal
      visible={isOpen}
      aria-label={t('剪裁')}
      animationType="slide"
      onRequestClose={onRequestClose}
    >
      <View className="flex-1 bg-white dark:bg-background">
        <View className="w-full flex-1 self-center" style={{ maxWidth: MAX_APP_WIDTH }}>
          {lastUri ? (
            // The key creates a new editor for each image.
            <Fragment key={lastUri}>{children({ uri: lastUri, ...editorCallbacks })}</Fragment>
          ) : null}
        </View>
      </View>
      <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </OverlayModal>
  );
}
