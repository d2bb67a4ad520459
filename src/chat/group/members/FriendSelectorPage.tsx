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
import { RolePicker, type ConfirmedSelection } from './RolePicker';

const SECTION_HEADER_HEIGHT = 58;

const isSelectable = ({ id, deleted }: Contact): boolean =>
  !deleted && id !== OFFICIAL_ASSISTANT_ID;

/** Which roles the user can select. */
interface CandidateProps {
  /**
   * Filters the user's roles. Must be the same function in each render. By default, the user can
   * select all of them except the official assistant.
   */
  contactFilter?: (contact: Contact) => boolean;
  /**
   * The roles to choose from. If omitted, the user chooses from all their roles, filtered by
   * `contactFilter`.
   */
  candidateContacts?: readonly RoleSummary[];
  /** Whether to offer an entry that selects everyone. */
  showEveryone?: boolean;
  maxFriends: number;
  /** The toast that is shown when the user selects more than `maxFriends` roles. */
  overLimitToast?: string;
}

interface LayoutProps {
  title?: string;
  navbarBackgroundColor?: string;
  /** Whether the selector is part of a bottom sheet, which has its own title. */
  embedded?: boolean;
  friendItemHeight: number;
  sectionHeaderHeight?: number;
}

interface PageNameProps {
  /** Only used for the default of `testIdPrefix`: "SELECT_FRIENDS" becomes "select-friends". */
  pageName?: string;
  testIdPrefix?: string;
  /** The name of the page in analytics. Also passed to `onConfirm`, as `currentPageName`. */
  trackPageName?: string;
  /** Describes the group in analytics events. */
  groupInfo?: AnalyticsProperties['content_info'];
}

interface FriendSelectorPageProps extends CandidateProps, LayoutProps, PageNameProps {
  /** The atom that stores the selection when the user confirms it. */
  selectionAtom: PrimitiveAtom<RoleSummary[]>;
  /**
   * Called after the selection is stored in `selectionAtom`. Without this callback, the screen
   * closes.
   */
  onConfirm?: (
    selection: RoleSummary[],
    from: { currentPageName?: string },
  ) => Promise<void> | void;
}

/**
 * A page on which the user selects roles. By default, the page lists the user's own roles
 * ("friends"). `embedded` leaves out the frame of the page, so that the content fits into a bottom
 * sheet.
 */
export function FriendSelectorPage({
  contactFilter = isSelectable,
  candidateContacts,
  showEveryone = false,
  maxFriends,
  overLimitToast,
  title,
  navbarBackgroundColor,
  embedded = false,
  friendItemHeight,
  sectionHeaderHeight = SECTION_HEADER_HEIGHT,
  pageName = '',
  testIdPrefix = pageName.toLowerCase().replaceAll('_', '-'),
  trackPageName,
  groupInfo,
  selectionAtom,
  onConfirm,
}: FriendSelectorPageProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const background = embedded ? colors.surface : colors.chatBackground;
  const contacts = useAtomValue(contactsAtom);
  const friends = useMemo(
    () => candidateContacts ?? contacts.filter(contactFilter).map(toPickedRole),
    [candidateContacts, contacts, contactFilter],
  );

  const confirm = (confirmed: ConfirmedSelection) => {
    const { selection } = confirmed;
    reportSelectedRolesToAnalytics(confirmed, { trackPageName, groupInfo });
    atomStore.set(selectionAtom, selection);
    if (!onConfirm) {
      goBackOrToTabs();
      return;
    }
    const confirming = onConfirm(selection, { currentPageName: trackPageName });
    runInBackground(Promise.resolve(confirming), { module: 'group', operation: 'selectFriends' });
  };

  const backgroundStyle = { backgroundColor: rgbToHex(background) };
  const picker = (
    <RolePicker
      friends={friends}
      showEveryone={showEveryone}
      maxFriends={maxFriends}
      overLimitToast={overLimitToast ?? t('最多选择{{count}}位好友', { count: maxFriends })}
      rowHeight={friendItemHeight}
      headerHeight={sectionHeaderHeight}
      testIdPrefix={testIdPrefix}
      embedded={embedded}
      background={background}
      onConfirm={confirm}
    />
  );
  if (embedded) {
    return (
      <View className="w-full shrink" style={backgroundStyle}>
        {picker}
      </View>
    );
  }
  return (
    <View className="flex-1" style={backgroundStyle}>
      <Navbar
        title={title}
        backgroundColor={navbarBackgroundColor}
        transparent={!navbarBackgroundColor}
      />
      {picker}
    </View>
  );
}

const toPickedRole = ({ id, name, avatar }: Contact): RoleSummary => ({ id, name, avatar });

/**
 * Sends an analytics event with the selected roles. If the user has selected "everyone", the event
 * also describes the group by its members.
 */
function reportSelectedRolesToAnalytics(
  { selectedRoles, isEveryoneSelected }: ConfirmedSelection,
  { trackPageName, groupInfo }: Pick<PageNameProps, 'trackPageName' | 'groupInfo'>,
): void {
  const ids = selectedRoles.map(({ id }) => id).join(',');
  let groupProperties = groupInfo;
  if (isEveryoneSelected && selectedRoles.length > 0) {
    const names = selectedRoles.map(({ name }) => name);
    groupProperties = { ...groupInfo, id: ids, title: names.join('、') };
  }
  sensorTrack.click('select_role_click', {
    content_info: { content: ids },
    group_info: groupProperties,
    event_info: { current_page_name: trackPageName },
  });
}
