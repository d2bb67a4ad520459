import { Fragment, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { MetadataFreeImageUri } from '@/platform/images';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { MAX_APP_WIDTH, OverlayModal, Toaster } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

interface CropModalProps {
  /** The picked image. If it is null, the editor closes. */
  uri: string | null;
  onRequestClose: () => void;
  /**
   * Called when the closing animation has ended. Never called on Android. iPhones can open the
   * photo album only after this call.
   */
  onClosed?: () => void;
  onConfirm: (uri: MetadataFreeImageUri) => void;
  children: (editor: { uri: string; onConfirm: (uri: MetadataFreeImageUri) => void }) => ReactNode;
}

/** Shows the editor for a picked image in a full-screen modal. */
export function CropModal({ uri, onRequestClose, onClosed, onConfirm, children }: CropModalProps) {
  const { t } = useTranslation();
  /**
   * The last picked image. The editor still shows it during the closing animation, when `uri` is
   * already null.
   */
  const [lastUri, setLastUri] = useState(uri);
  if (uri && uri !== lastUri) setLastUri(uri);
  const isOpen = uri !== null;

  // The editor may call this after the user has closed the modal, during the closing animation. The
  // stable callback then reads the current value of `isOpen`.
  const { confirm } = useStableCallbacks({
    confirm: (cropped: MetadataFreeImageUri) => {
      if (isOpen) onConfirm(cropped);
    },
  });

  return (
    <OverlayModal
      visible={isOpen}
      aria-label={t('剪裁')}
      animationType="slide"
      onRequestClose={onRequestClose}
      onDismiss={onClosed}
    >
      <View className="flex-1 bg-white dark:bg-background">
        <View className="w-full flex-1 self-center" style={{ maxWidth: MAX_APP_WIDTH }}>
          {lastUri ? (
            <Fragment key={lastUri}>{children({ uri: lastUri, onConfirm: confirm })}</Fragment>
          ) : null}
        </View>
      </View>
      <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </OverlayModal>
  );
}
