import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { toEditorMode, useContact } from '@/roles/contacts';
import { Blush, MissingRole, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { defaultCreatorNameForMode, type RoleEditorSettings } from '../rules';
import { EditorHeader } from './EditorHeader';
import { RoleForm } from './RoleForm';
import { useAccountNames } from './useAccountNames';

type RoleEditorParams = {
  /** The role to edit; without one a new role is created. */
  id?: string;
  creationMode?: string;
  /** Has the role reviewed as soon as it is shown. */
  needOptimize?: string;
};

/** Creates a role, or edits one of the user's own. */
export function RoleEditor() {
  const { id = '', creationMode, needOptimize } = useRouteParams<RoleEditorParams>();
  useFocusEffect(
    useCallback(() => {
      const role = getContacts().find((contact) => contact.id === id);
      sensorTrack.setPathname(id ? '/CHAT_CHARACTER_SETTINGS' : '/CREATE_CHAT_CHARACTER');
      sensorTrack.updatePageInfo({ id: role?.id ?? '', title: role?.name ?? '', type: 'ROLE' });
      sensorTrack.pageView();
    }, [id]),
  );
  return id ? (
    <EditedRole key={id} id={id} creationMode={creationMode} needOptimize={needOptimize} />
  ) : (
    <NewRole needOptimize={needOptimize} />
  );
}

/** The record is made once: what happens to the stored role later does not reach the open form. */
function EditedRole({ id = '', creationMode, needOptimize }: RoleEditorParams) {
  const { contact } = useContact(id);
  const names = useAccountNames(false);
  const [opened, setOpened] = useState<RoleEditorSettings>();
  if (contact && !opened) {
    const mode = toEditorMode({ remoteMode: creationMode ?? contact.creationMode });
    const creatorName = contact.creatorName ?? defaultCreatorNameForMode(mode, names);
    setOpened({ ...contact, ...(creatorName && { creatorName }), creationMode: mode });
  }
  if (!opened) {
    return <View className="flex-1 bg-background">{contact ? null : <MissingRole />}</View>;
  }
  const form = { opened, role: contact, names, needOptimize };
  return <RoleForm isCreate={false} {...form} />;
}

function NewRole({ needOptimize }: RoleEditorParams) {
  const names = useAccountNames(true);
  const [opened, setOpened] = useState<RoleEditorSettings>();
  if (!opened && !names.isLoading) {
    const mode = names.isCreator ? 'professional' : 'basic';
    const creatorName = defaultCreatorNameForMode(mode, names);
    setOpened({
      id: createId(),
      name: '',
      creationMode: mode,
      ...(creatorName && { creatorName }),
    });
  }
  return opened ? (
    <RoleForm isCreate opened={opened} names={names} needOptimize={needOptimize} />
  ) : (
    <Preparing />
  );
}

function Preparing() {
  const { t } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <Blush />
      <EditorHeader />
      <View className="flex-1 items-center justify-center">
        <View className="items-center">
          <ThemedActivityIndicator size="large" />
          <ThemedText className="absolute top-full w-60 pt-3 text-center text-text/70">
            {t('加载中...')}
          </ThemedText>
        </View>
      </View>
    </View>
  );
}
