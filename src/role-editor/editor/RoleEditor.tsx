import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { toEditorMode, useContact } from '@/roles/contacts';
import { PageTopGradient, RoleNotFound, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { defaultCreatorNameForMode, type RoleEditorSettings } from '../rules';
import { EditorHeader } from './EditorHeader';
import { RoleForm } from './RoleForm';
import { useNicknamesOfRoleCreator } from './useNicknamesOfRoleCreator';

type RoleEditorParams = {
  /** The contact id of the role to edit. If missing, the editor creates a role. */
  id?: string;
  creationMode?: string;
  /**
   * Set if the server must check the role's texts as soon as the form opens, so that the user sees
   * what to change.
   */
  needOptimize?: string;
};

/** The screen for creating a role, or for editing one of the user's own roles. */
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
    <ExistingRoleEditor key={id} id={id} creationMode={creationMode} needOptimize={needOptimize} />
  ) : (
    <NewRoleEditor needOptimize={needOptimize} />
  );
}

/**
 * Calls `create` once, as soon as `source` is loaded. Returns the same result in all later renders,
 * so that the initial settings do not change while the user edits the form.
 */
function useInitialRoleSettings<Source>(
  source: Source | undefined,
  create: (source: Source) => RoleEditorSettings,
): RoleEditorSettings | undefined {
  const [settings, setSettings] = useState<RoleEditorSettings>();
  if (!settings && source) setSettings(create(source));
  return settings;
}

function addCreatorName(settings: RoleEditorSettings, creatorName: string): RoleEditorSettings {
  return creatorName ? { ...settings, creatorName } : settings;
}

interface ExistingRoleEditorProps extends Pick<RoleEditorParams, 'needOptimize'> {
  id: string;
  /** The mode in which the role is edited. By default, this is the role's current mode. */
  creationMode?: string;
}

function ExistingRoleEditor({ id, creationMode, needOptimize }: ExistingRoleEditorProps) {
  const { contact } = useContact(id);
  // Show the form without waiting for the creator's names. Most roles already contain the creator's
  // name, and the form can add a missing name later.
  const { names } = useNicknamesOfRoleCreator({ isCreate: false });
  const initialSettings = useInitialRoleSettings(contact, (role) => {
    const mode = toEditorMode({ remoteMode: creationMode ?? role.creationMode });
    const creatorName = role.creatorName ?? defaultCreatorNameForMode(mode, names);
    return addCreatorName({ ...role, creationMode: mode }, creatorName);
  });
  if (!initialSettings) {
    return <View className="flex-1 bg-background">{contact ? null : <RoleNotFound />}</View>;
  }
  return (
    <RoleForm
      isCreate={false}
      initialSettings={initialSettings}
      role={contact}
      names={names}
      needOptimize={needOptimize}
    />
  );
}

function NewRoleEditor({ needOptimize }: Pick<RoleEditorParams, 'needOptimize'>) {
  const { names, isLoading } = useNicknamesOfRoleCreator({ isCreate: true });
  const initialSettings = useInitialRoleSettings(isLoading ? undefined : names, (loadedNames) => {
    const mode = loadedNames.isCreator ? 'professional' : 'basic';
    const settings = { id: createId(), name: '', creationMode: mode } as const;
    return addCreatorName(settings, defaultCreatorNameForMode(mode, loadedNames));
  });
  if (!initialSettings) return <LoadingEditor />;
  return (
    <RoleForm
      isCreate
      initialSettings={initialSettings}
      names={names}
      needOptimize={needOptimize}
    />
  );
}

function LoadingEditor() {
  const { t } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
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
