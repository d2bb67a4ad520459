import { useTranslation } from 'react-i18next';
import { Keyboard, Pressable, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useRouteParams } from '@/core/routes';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import { Avatar, Blush, GradientButton, MissingRole, Navbar, useKeyboardSpace } from '@/ui/kit';
import { MemoryListBox } from './MemoryListBox';
import { useMemoryEditor } from './useMemoryEditor';

/** What a role remembers, and where the user puts it right. */
export function Memories() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const { contact } = useContact(id);
  return (
    <View className="flex-1 bg-background">
      {contact ? <RoleMemories key={id} contact={contact} /> : <MissingRole />}
    </View>
  );
}

function RoleMemories({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const editor = useMemoryEditor(contact);
  const { isEditing, isSaving, isLoading, canSave } = editor;
  return (
    <>
      <Blush />
      <Navbar transparent title={t('{{name}}的记忆', { name: contact.name || t('Ta') })} />
      <Animated.View className="flex-1" style={useKeyboardSpace(bottom)}>
        <Pressable
          accessible={false}
          tabIndex={-1}
          className="items-center pb-4"
          onPress={Keyboard.dismiss}
        >
          <View className="rounded-full bg-surface p-[3px]">
            <Avatar uri={contact.avatar} size={80} name={contact.name} />
          </View>
        </Pressable>
        <View className="flex-1 px-4">
          <MemoryListBox editor={editor} />
        </View>
        <View className="px-4 pt-4" style={{ paddingBottom: Math.max(bottom, 26) }}>
          <GradientButton
            text={t(isEditing ? '保存' : '编辑')}
            disabled={isLoading || (isEditing && !canSave)}
            isBusy={isSaving}
            onPress={isEditing ? () => void editor.save() : editor.start}
          />
        </View>
      </Animated.View>
    </>
  );
}
