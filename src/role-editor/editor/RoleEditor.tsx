import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { getContacts } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { PageTopGradient, RoleNotFound, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { EditorHeader } from './EditorHeader';
import { createNewRoleSettings, getSettingsOfStoredRole } from './initialRoleSettings';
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
 * Returns the first defined value, and ignores all later values. The form thus stays open, even if
 * its role is deleted or the user's account is loaded again.
 */
function useFirstValue<Value>(value: Value | undefined): Value | undefined {
  const [firstValue, setFirstValue] = useState(value);
  if (firstValue === undefined && value !== undefined) setFirstValue(value);
  return firstValue ?? value;
}

interface ExistingRoleEditorProps {
  id: string;
  creationMode?: string;
  isReviewedOnOpen: boolean;
}

function ExistingRoleEditor({ id, creationMode, isReviewedOnOpen }: ExistingRoleEditorProps) {
  const { contact } = useContact(id);
  const openedRole = useFirstValue(contact);
  // `author` is only needed for roles without a creator's name. Use a cached account of any age,
  // and do not wait for a missing account, because the form can add the name later.
  const { author } = useRoleAuthor({ creatorStaleTimeMs: Infinity });
  if (!openedRole) {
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
      createInitialSettings={() => getSettingsOfStoredRole(openedRole, author, creationMode)}
      storedRole={contact}
      author={author}
      isReviewedOnOpen={isReviewedOnOpen}
    />
  );
}

function NewRoleEditor({ isReviewedOnOpen }: { isReviewedOnOpen: boolean }) {
  // The user may have become a creator on another device, so fetch the account again if the cached
  // one is older than a minute. The form then adds the button that switches the mode.
  const { author, shouldWait } = useRoleAuthor({ creatorStaleTimeMs: 60_000 });
  const loadedAuthor = useFirstValue(shouldWait ? undefined : author);
  if (!loadedAuthor) return <LoadingEditor />;
  return (
    <RoleForm
      isCreate
      createInitialSettings={() => createNewRoleSettings(loadedAuthor)}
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
