import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, Pressable, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useRouteParams } from '@/core/routes';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import { Avatar, GradientButton, Navbar, PageTopGradient, RoleNotFound } from '@/ui/kit';
import { MemoryListCard } from './MemoryListCard';
import { useCollapsingAvatarStyle } from './useCollapsingAvatarStyle';
import { useMemoryEditor } from './useMemoryEditor';

const AVATAR_SIZE = 80;
const RING_WIDTH = 3;
const AVATAR_MARGIN = 16;
const MIN_FOOTER_PADDING = 26;

/** The screen with a role's memories: facts that the role remembers, and that the user can edit. */
export function Memories() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const { contact } = useContact(id);
  return (
    <View className="flex-1 bg-background">
      {contact ? <RoleMemories key={id} contact={contact} /> : <RoleNotFound />}
    </View>
  );
}

function RoleMemories({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const editor = useMemoryEditor(contact);
  const { isEditing, isSaving, isLoading, canSave } = editor;
  const avatarStyle = useCollapsingAvatarStyle(AVATAR_SIZE + 2 * RING_WIDTH + AVATAR_MARGIN);
  // The keyboard covers the footer before it covers the list. So the list subtracts the footer's
  // height from the keyboard's height to find out how much of the list is covered.
  const [footerHeight, setFooterHeight] = useState(0);
  return (
    <>
      <PageTopGradient />
      <Navbar transparent title={t('{{name}}的记忆', { name: contact.name || t('Ta') })} />
      <Animated.View className="items-center overflow-hidden" style={avatarStyle}>
        <Pressable accessible={false} tabIndex={-1} onPress={Keyboard.dismiss}>
          <View className="rounded-full bg-surface" style={{ padding: RING_WIDTH }}>
            <Avatar uri={contact.avatar} size={AVATAR_SIZE} name={contact.name} />
          </View>
        </Pressable>
      </Animated.View>
      <View className="flex-1 px-4">
        <MemoryListCard editor={editor} spaceBelow={footerHeight} />
      </View>
      <View
        className="px-4 pt-4"
        style={{ paddingBottom: Math.max(bottom, MIN_FOOTER_PADDING) }}
        onLayout={({ nativeEvent }) => setFooterHeight(nativeEvent.layout.height)}
      >
        {isEditing ? (
          <GradientButton
            text={t('保存')}
            disabled={isLoading || !canSave}
            isBusy={isSaving}
            onPress={() => void editor.save()}
          />
        ) : (
          <GradientButton text={t('编辑')} disabled={isLoading} onPress={editor.start} />
        )}
      </View>
    </>
  );
}
