import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { getProfile } from '@/core/profile';
import { queryKeys } from '@/core/query';
import { useRouteParams } from '@/core/routes';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { toEditorMode, useContact } from '@/roles/contacts';
import { getCreatorMe, isCreatorAccount } from '@/roles/creators';
import { MissingRole, PageTopGradient, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { defaultCreatorNameForMode, type RoleEditorSettings } from '../rules';
import { EditorHeader } from './EditorHeader';
import { RoleForm } from './RoleForm';

type RoleEditorParams = {
  /** The contact id of the role to edit. If missing, the editor creates a role. */
  id?: string;
  creationMode?: string;
  /** Any text, such as "true", starts a review of the role's texts when the form opens. */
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

const CREATOR_STALE_TIME_MS = 60_000;

/**
 * Whether the form should wait for the query. If the device is offline or the first attempt has
 * failed, the form opens without the result.
 */
const shouldWaitForQuery = ({ isLoading, failureCount }: UseQueryResult): boolean =>
  isLoading && failureCount === 0;

/**
 * Loads the nickname and the creator name of the user. A new role shows one of these names as its
 * creator.
 */
function useCreatorNicknames(isCreate: boolean) {
  const profile = useQuery({
    queryKey: [queryKeys.profile],
    queryFn: () => getProfile(),
    staleTime: Infinity,
  });
  const creator = useQuery({
    queryKey: [queryKeys.creatorMe],
    queryFn: getCreatorMe,
    staleTime: CREATOR_STALE_TIME_MS,
    enabled: isCreate,
  });
  return {
    isLoading: shouldWaitForQuery(profile) || shouldWaitForQuery(creator),
    isCreator: isCreatorAccount(creator.data),
    userNickname: profile.data?.name?.trim() ?? '',
    creatorNickname: creator.data?.creatorInfo?.name?.trim() ?? '',
  };
}

/**
 * Calls `create` once, when `isReady` becomes true. Returns the same result in all later renders,
 * so that the initial settings do not change while the user edits the form.
 */
function useInitialSettings(
  isReady: boolean,
  create: () => RoleEditorSettings,
): RoleEditorSettings | undefined {
  const [settings, setSettings] = useState<RoleEditorSettings>();
  if (!settings && isReady) setSettings(create());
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
  // Do not wait until the names of the user are loaded. They are only needed for old roles without
  // a creator's name, and the form can add them later.
  const names = useCreatorNicknames(false);
  const initialSettings = useInitialSettings(!!contact, () => {
    const mode = toEditorMode({ remoteMode: creationMode ?? contact?.creationMode });
    const creatorName = contact?.creatorName ?? defaultCreatorNameForMode(mode, names);
    return addCreatorName({ id, name: '', ...contact, creationMode: mode }, creatorName);
  });
  if (!initialSettings) {
    return <View className="flex-1 bg-background">{contact ? null : <MissingRole />}</View>;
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
  const names = useCreatorNicknames(true);
  const initialSettings = useInitialSettings(!names.isLoading, () => {
    const mode = names.isCreator ? 'professional' : 'basic';
    const settings = { id: createId(), name: '', creationMode: mode } as const;
    return addCreatorName(settings, defaultCreatorNameForMode(mode, names));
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
