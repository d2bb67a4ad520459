import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { formatRoleRecallModalDisplayName } from '@/ai';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Contact, LocalMessage, MessageRecalledByRole } from '@/model';
import { parseRoleRecalledMessageAction } from '@/store/sync';
import { Avatar, OverlayModal, RnBlurView, ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { MessageContext } from '../MessageContext';
import { InnerThoughtsSection } from './InnerThoughtsSection';
import { MAX_RECALLED_BUBBLE_WIDTH } from './RecalledMessageText';
import { RecallMessageContent } from './RecallMessageContent';
import { normalizeThoughts } from './thoughts';

const backgroundImage = require('../../../../assets/images/recall-bg.png') as number;
const closeIconImage = require('../../../../assets/images/recall-close.png') as number;

const TITLE_GRADIENT = [
  'rgba(255, 255, 255, 0.95)',
  'rgba(255, 255, 255, 0.55)',
  'rgba(255, 255, 255, 0)',
] as const;

interface RoleRecalledMessageModalProps {
  visible: boolean;
  /** If the message is absent or cannot be read, nothing is shown. */
  message?: LocalMessage | null;
  contact: Contact;
  onClose: () => void;
}

const ModalTitle = ({ children }: { children: string }) => (
  <LinearGradient
    colors={TITLE_GRADIENT}
    start={{ x: 0, y: 0 }}
    end={{ x: 1, y: 0 }}
    style={styles.title}
  >
    <ThemedText
      role="heading"
      numberOfLines={2}
      color="#333333"
      style={{ lineHeight: scaleFontSizeInBrowsers(20) }}
    >
      {children}
    </ThemedText>
  </LinearGradient>
);

function CloseButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('关闭')}
      // This padding makes the button 48 points wide, so that it is easy to press. The icon is 28
      // points wide.
      className="absolute right-1 top-1 z-10 p-2.5 active:opacity-70"
      onPress={onPress}
    >
      <Image source={closeIconImage} accessibilityLabel="" style={styles.cross} />
    </Pressable>
  );
}

function RecalledMessageCard({
  action,
  contact,
  onClose,
}: Pick<RoleRecalledMessageModalProps, 'contact' | 'onClose'> & {
  action: MessageRecalledByRole;
}) {
  const { t } = useTranslation();
  /** Whether the message is a text on a single line, which gets a larger margin. */
  const [isSingleLine, setIsSingleLine] = useState(false);
  const name = formatRoleRecallModalDisplayName(contact.name);
  return (
    <View className="min-h-[358px] w-full max-w-[361px] overflow-hidden rounded-[28px] px-5 pb-8 pt-10">
      <Image
        source={backgroundImage}
        accessibilityLabel=""
        contentFit="fill"
        style={StyleSheet.absoluteFill}
      />
      <CloseButton onPress={onClose} />
      <ModalTitle>{t('看看 {{name}} 撤回了什么👀', { name })}</ModalTitle>
      <View className="flex-row items-start gap-2" style={{ marginTop: isSingleLine ? 32 : 20 }}>
        <Avatar uri={contact.avatar} size={35} name={contact.name} />
        <View className="shrink items-start" style={{ maxWidth: MAX_RECALLED_BUBBLE_WIDTH }}>
          <RecallMessageContent
            payload={action.originalPayload}
            onLineCountChange={(count) => setIsSingleLine(count === 1)}
          />
        </View>
      </View>
      <InnerThoughtsSection thoughts={normalizeThoughts(action.innerThoughts)} />
    </View>
  );
}

export function RoleRecalledMessageModal({
  visible,
  message,
  contact,
  onClose,
}: RoleRecalledMessageModalProps) {
  const { t } = useTranslation();
  const action = visible && message ? parseRoleRecalledMessageAction(message) : null;
  if (!message || !action) return null;
  return (
    <OverlayModal
      aria-label={t('看看 {{name}} 撤回了什么👀', { name: contact.name })}
      onRequestClose={onClose}
    >
      <View className="flex-1 items-center justify-center px-[18px]">
        <Pressable
          accessible={false}
          tabIndex={-1}
          style={StyleSheet.absoluteFill}
          onPress={onClose}
        >
          <RnBlurView
            intensity={20}
            tint="dark"
            backgroundColor="rgba(0, 0, 0, 0.6)"
            style={StyleSheet.absoluteFill}
          />
        </Pressable>
        <MessageContext.Provider value={{ message, contact }}>
          <RecalledMessageCard action={action} contact={contact} onClose={onClose} />
        </MessageContext.Provider>
      </View>
    </OverlayModal>
  );
}

const styles = StyleSheet.create({
  title: {
    alignSelf: 'center',
    maxWidth: 280,
    borderRadius: 14,
    borderBottomLeftRadius: 4,
    paddingVertical: 8,
    paddingLeft: 16,
    paddingRight: 26,
  },
  cross: { width: 28, height: 28 },
});
