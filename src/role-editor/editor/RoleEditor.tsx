import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import {
  BOT_PERSONA_KEYS,
  pickDefinedFields,
  resolveBackgrounds,
  toEditorMode,
  useContact,
} from '@/roles/contacts';
import { PageTopGradient, RoleNotFound, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { defaultCreatorNameForMode, type RoleEditorSettings } from '../rules';
import { EditorHeader } from './EditorHeader';
import { RoleForm } from './RoleForm';
import { useRoleAuthor } from './useRoleAuthor';

type RoleEditorParams = {
  /** The contact id of the role to edit. If missing, the editor creates a role. */
  id?: string;
  /** The mode in which an existing role is edited. By default, this is the role's current mode. */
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
  const isReviewedOnOpen = Boolean(needOptimize);
  return id ? (
    <ExistingRoleEditor
      key={id}
      id={id}
      creationMode={creationMode}
      isReviewedOnOpen={isReviewedOnOpen}
    />
  ) : (
    <NewRoleEditor isReviewedOnOpen={isReviewedOnOpen} />
  );
}

/**
 * Calls `create` as soon as `source` is loaded, and returns the same settings in all later renders.
 * The form thus stays open, even if `source` is loaded again or deleted.
 */
function useInitialRoleSettings<Source>(
  source: Source | undefined,
  create: (source: Source) => RoleEditorSettings,
): RoleEditorSettings | undefined {
  const [settings, setSettings] = useState<RoleEditorSettings>();
  if (settings || !source) return settings;
  const initialSettings = create(source);
  setSettings(initialSettings);
  return initialSettings;
}

function addCreatorName(settings: RoleEditorSettings, creatorName: string): RoleEditorSettings {
  return creatorName ? { ...settings, creatorName } : settings;
}

/** Returns the fields that the form edits, without fields such as the role's last message. */
function pickEditedFields(role: Contact): RoleEditorSettings {
  const { id, name, serverId, templateId } = role;
  return {
    ...pickDefinedFields(role, BOT_PERSONA_KEYS),
    id,
    name,
    serverId,
    templateId,
    // Older roles have a single `background` instead of the list `backgrounds`.
    backgrounds: resolveBackgrounds({ backgrounds: role.backgrounds, background: role.background }),
  };
}

interface ExistingRoleEditorProps {
  id: string;
  creationMode?: string;
  isReviewedOnOpen: boolean;
}

function ExistingRoleEditor({ id, creationMode, isReviewedOnOpen }: ExistingRoleEditorProps) {
  const { contact } = useContact(id);
  // `author` is only needed for roles without a creator's name. Use a cached account of any age,
  // and do not wait for a missing account, because the form can add the name later.
  const { author } = useRoleAuthor({ creatorStaleTimeMs: Infinity });
  const initialSettings = useInitialRoleSettings(contact, (role) => {
    const mode = toEditorMode({ remoteMode: creationMode ?? role.creationMode });
    const creatorName = role.creatorName ?? defaultCreatorNameForMode(mode, author);
    return addCreatorName({ ...pickEditedFields(role), creationMode: mode }, creatorName);
  });
  if (!initialSettings) {
    // The app loads all roles when it starts, so this role does not exist.
    return (
      <View className="flex-1 bg-background">
        <RoleNotFound />
      </View>
    );
  }
  return (
    <RoleForm
      isCreate={false}
      initialSettings={initialSettings}
      role={contact}
      author={author}
      isReviewedOnOpen={isReviewedOnOpen}
    />
  );
}

function NewRoleEditor({ isReviewedOnOpen }: { isReviewedOnOpen: boolean }) {
  // The user may have become a creator on another device, so fetch the account again if the cached
  // one is older than a minute. The form then adds the button that switches the mode.
  const { author, shouldWait } = useRoleAuthor({ creatorStaleTimeMs: 60_000 });
  const initialSettings = useInitialRoleSettings(shouldWait ? undefined : author, (loaded) => {
    const mode = loaded.hasCreatorAccount ? 'professional' : 'basic';
    const settings = { id: createId(), name: '', creationMode: mode } as const;
    return addCreatorName(settings, defaultCreatorNameForMode(mode, loaded));
  });
  if (!initialSettings) return <LoadingEditor />;
  return (
    <RoleForm
      isCreate
      initialSettings={initialSettings}
      author={author}
      isReviewedOnOpen={isReviewedOnOpen}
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
