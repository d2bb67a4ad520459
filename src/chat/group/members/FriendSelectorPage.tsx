import type { PrimitiveAtom } from 'jotai';
import { useMemo } from 'react';
import { View } from 'react-native';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { runInBackground } from '@/core/diagnostics';
import { useTranslation } from '@/core/i18n/useTranslation';
import { atomStore, contactsAtom, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type RoleSummary } from '@/model';
import { goBackOrToTabs, Navbar } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { RolePicker, type RolePickerAppearance } from './RolePicker';
import { EVERYONE_OPTION } from './toggleFriend';
import type { RoleSelection } from './useRoleSelection';

const SECTION_HEADER_HEIGHT = 58;

interface FriendSelectorLayoutProps {
  /** Whether the selector is in a bottom sheet, which has its own title, instead of on a page. */
  embedded?: boolean;
  title?: string;
  navbarBackgroundColor?: string;
  friendItemHeight: number;
  sectionHeaderHeight?: number;
}

interface FriendSelectionProps {
  /** The roles to choose from. By default, all roles of the user that `contactFilter` accepts. */
  candidateContacts?: readonly RoleSummary[];
  /**
   * Must be the same function in each render. By default, accepts all roles except the official
   * assistant.
   */
  contactFilter?: (contact: Contact) => boolean;
  /** Whether to offer an entry that selects everyone. */
  showEveryone?: boolean;
  maxFriends: number;
  /** The toast that is shown when the user selects more than `maxFriends` roles. */
  overLimitToast?: string;
  /** Only used for the default of `testIdPrefix`: "SELECT_FRIENDS" becomes "select-friends". */
  pageName?: string;
  testIdPrefix?: string;
  /** The name of the page in analytics. */
  trackPageName?: string;
  /** Describes the group in analytics events. */
  groupInfo?: AnalyticsProperties['content_info'];
  /**
   * Stores the selection when the user confirms it. If the user has selected everyone, the
   * selection is `EVERYONE_OPTION`.
   */
  selectionAtom: PrimitiveAtom<RoleSummary[]>;
  /**
   * Called after the selection is stored. `currentPageName` is the value of `trackPageName`.
   * Without this callback, the screen closes.
   */
  onConfirm?: (
    selection: RoleSummary[],
    from: { currentPageName?: string },
  ) => Promise<void> | void;
}

/**
 * Lets the user select roles ("friends") and confirm them, on a page of its own or in a bottom
 * sheet.
 */
export function FriendSelectorPage({
  embedded = false,
  title,
  navbarBackgroundColor,
  friendItemHeight,
  sectionHeaderHeight = SECTION_HEADER_HEIGHT,
  ...selectorProps
}: FriendSelectorLayoutProps & FriendSelectionProps) {
  const { colors } = useTheme();
  const background = embedded ? colors.surface : colors.chatBackground;
  const appearance: RolePickerAppearance = {
    variant: embedded ? 'sheet' : 'page',
    background,
    rowHeight: friendItemHeight,
    headerHeight: sectionHeaderHeight,
  };
  return (
    <View
      className={embedded ? 'w-full shrink' : 'flex-1'}
      style={{ backgroundColor: rgbToHex(background) }}
    >
      {embedded ? null : (
        <Navbar
          title={title}
          backgroundColor={navbarBackgroundColor}
          transparent={!navbarBackgroundColor}
        />
      )}
      <RoleSelector {...selectorProps} appearance={appearance} />
    </View>
  );
}

const isSelectable = ({ id, deleted }: Contact): boolean =>
  !deleted && id !== OFFICIAL_ASSISTANT_ID;

const toRoleSummary = ({ id, name, avatar }: Contact): RoleSummary => ({ id, name, avatar });

/** Provides the roles for the picker. Stores and reports the selection that the user confirms. */
function RoleSelector({
  candidateContacts,
  contactFilter = isSelectable,
  showEveryone = false,
  maxFriends,
  overLimitToast,
  pageName = '',
  testIdPrefix = pageName.toLowerCase().replaceAll('_', '-'),
  trackPageName,
  groupInfo,
  selectionAtom,
  onConfirm,
  appearance,
}: FriendSelectionProps & { appearance: RolePickerAppearance }) {
  const { t } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  const roles = useMemo(
    () => candidateContacts ?? contacts.filter(contactFilter).map(toRoleSummary),
    [candidateContacts, contacts, contactFilter],
  );

  const confirm = (selection: RoleSelection) => {
    sensorTrack.click('select_role_click', {
      ...describeSelection(selection, roles, groupInfo),
      event_info: { current_page_name: trackPageName },
    });
    const selected = selection.kind === 'everyone' ? [EVERYONE_OPTION] : selection.roles;
    atomStore.set(selectionAtom, selected);
    if (!onConfirm) {
      goBackOrToTabs();
      return;
    }
    const confirming = onConfirm(selected, { currentPageName: trackPageName });
    runInBackground(Promise.resolve(confirming), { module: 'group', operation: 'selectFriends' });
  };

  return (
    <RolePicker
      roles={roles}
      showEveryone={showEveryone}
      maxSelected={maxFriends}
      overLimitToast={overLimitToast ?? t('最多选择{{count}}位好友', { count: maxFriends })}
      appearance={appearance}
      testIdPrefix={testIdPrefix}
      onConfirm={confirm}
    />
  );
}

/**
 * Describes the selection for analytics. If the user has selected everyone, the ids and names of
 * all roles replace the group's id and title in `groupInfo`.
 */
function describeSelection(
  selection: RoleSelection,
  allRoles: readonly RoleSummary[],
  groupInfo: AnalyticsProperties['content_info'],
): AnalyticsProperties {
  if (selection.kind === 'roles') {
    const content = selection.roles.map(({ id }) => id).join(',');
    return { content_info: { content }, group_info: groupInfo };
  }
  const ids = allRoles.map(({ id }) => id).join(',');
  const names = allRoles.map(({ name }) => name).join('、');
  // The list of roles is empty until the members of the group are loaded.
  const group_info = allRoles.length > 0 ? { ...groupInfo, id: ids, title: names } : groupInfo;
  return { content_info: { content: ids }, group_info };
}
