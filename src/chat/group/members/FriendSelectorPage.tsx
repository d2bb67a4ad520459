import type { PrimitiveAtom } from 'jotai';
import { lazy, Suspense, useMemo } from 'react';
import { View } from 'react-native';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { runInBackground } from '@/core/diagnostics';
import { useTranslation } from '@/core/i18n/useTranslation';
import { contactsAtom, store, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type PickedRole } from '@/model';
import { importLazily } from '@/platform/lazy-import';
import { goBackOrToTabs, LoadingState, Navbar } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { FriendRow } from './FriendRow';
import { FriendSelectorFooter } from './FriendSelectorFooter';
import { EVERYONE_ENTRY, EVERYONE_ID } from './toggleFriend';
import { useFriendSelection } from './useFriendSelection';

/** Imported lazily, since the list needs a large dictionary to sort Chinese names. */
const FriendList = lazy(async () => {
  const { FriendList } = await importLazily(() => import('./FriendList'));
  return { default: FriendList };
});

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
   * The roles to choose from, instead of all that the user has. `contactFilter` does not apply to
   * them.
   */
  candidateContacts?: readonly PickedRole[];
  /** Whether to offer an entry that selects everyone. */
  showEveryone?: boolean;
  maxFriends: number;
  /** The toast that is shown when the user selects more than `maxFriends` roles. */
  overLimitToast?: string;
}

/** The layout of the page. Heights are in points. */
interface SelectorLayout {
  title?: string;
  /** Whether the selector is part of a bottom sheet, which has its own title. */
  embedded?: boolean;
  friendItemHeight: number;
  sectionHeaderHeight?: number;
  navbarBackgroundColor?: string;
}

/** Names of the page in tests and analytics. */
interface PageNames {
  /** The name of the page in upper snake case, from which the default `testIdPrefix` is derived. */
  pageName?: string;
  testIdPrefix?: string;
  /** The name of the page in analytics. */
  trackPageName?: string;
  /** Describes the group in analytics events. */
  groupInfo?: AnalyticsProperties['content_info'];
}

interface FriendSelectorProps extends CandidateProps, SelectorLayout, PageNames {
  /** The atom that stores the selection when the user confirms it. */
  selectionAtom: PrimitiveAtom<PickedRole[]>;
  /**
   * Called after the selection is stored in `selectionAtom`. Without this callback, the screen
   * closes.
   */
  onConfirm?: (selection: PickedRole[], from: { currentPageName?: string }) => Promise<void> | void;
}

/** Lets the user select some of their own roles, or some of the given `candidateContacts`. */
export function FriendSelectorPage({
  title,
  pageName = '',
  testIdPrefix = pageName.toLowerCase().replaceAll('_', '-'),
  maxFriends,
  friendItemHeight,
  contactFilter = isSelectable,
  candidateContacts,
  showEveryone = false,
  selectionAtom,
  overLimitToast,
  embedded = false,
  sectionHeaderHeight = SECTION_HEADER_HEIGHT,
  navbarBackgroundColor,
  trackPageName,
  groupInfo,
  onConfirm,
}: FriendSelectorProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const contacts = useAtomValue(contactsAtom);
  const friends = useMemo(
    () => candidateContacts ?? contacts.filter(contactFilter).map(toPickedRole),
    [candidateContacts, contacts, contactFilter],
  );
  const { selection, toggle } = useFriendSelection(
    maxFriends,
    overLimitToast ?? t('最多选择{{count}}位好友', { count: maxFriends }),
  );
  // If the user selects "everyone", the selection has a single entry, which stands for all roles.
  // The footer shows and counts each of them instead.
  const isEveryoneSelected = selection[0]?.id === EVERYONE_ID;
  const shownRoles = isEveryoneSelected ? (candidateContacts ?? selection) : selection;

  const confirm = () => {
    if (selection.length === 0) return;
    trackConfirmation({
      trackPageName,
      groupInfo,
      trackedRoles: isEveryoneSelected ? (candidateContacts ?? contacts) : selection,
      everyone: isEveryoneSelected ? candidateContacts : undefined,
    });
    store.set(selectionAtom, selection);
    if (!onConfirm) {
      goBackOrToTabs();
      return;
    }
    const confirming = onConfirm(selection, { currentPageName: trackPageName });
    runInBackground(Promise.resolve(confirming), { module: 'group', operation: 'selectFriends' });
  };

  const background = rgbToHex(embedded ? colors.surface : colors.chatBackground);
  const rowTestID = `${testIdPrefix}-friend-option`;
  return (
    <View className={embedded ? 'w-full shrink' : 'flex-1'} style={{ backgroundColor: background }}>
      {embedded ? null : (
        <Navbar
          title={title}
          backgroundColor={navbarBackgroundColor}
          transparent={!navbarBackgroundColor}
        />
      )}
      {showEveryone ? (
        <FriendRow
          friend={EVERYONE_ENTRY}
          isSelected={isEveryoneSelected}
          height={friendItemHeight}
          testID={rowTestID}
          isFirst
          isLast
          isMuted={embedded}
          onToggle={toggle}
        />
      ) : null}
      <Suspense fallback={<LoadingState />}>
        <FriendList
          friends={friends}
          selection={selection}
          rowHeight={friendItemHeight}
          headerHeight={sectionHeaderHeight}
          rowTestID={rowTestID}
          embedded={embedded}
          background={background}
          onToggle={toggle}
        />
      </Suspense>
      <FriendSelectorFooter
        selectedRoles={shownRoles}
        current={shownRoles.length}
        max={maxFriends}
        // Do not check `shownRoles`, which is empty if "everyone" is selected before the members
        // are loaded.
        disabled={selection.length === 0}
        embedded={embedded}
        buttonTestID={`${testIdPrefix}-confirm-button`}
        onConfirm={confirm}
      />
    </View>
  );
}

const toPickedRole = ({ id, name, avatar }: Contact): PickedRole => ({ id, name, avatar });

interface ConfirmedSelection extends Pick<PageNames, 'trackPageName' | 'groupInfo'> {
  /** The selected roles. "Everyone" is replaced by all of them. */
  trackedRoles: readonly { id: string }[];
  /** All `candidateContacts` if the user has selected "everyone". */
  everyone?: readonly PickedRole[];
}

/** Sends an analytics event with the selected roles. */
function trackConfirmation({
  trackPageName,
  groupInfo,
  trackedRoles,
  everyone,
}: ConfirmedSelection): void {
  let groupProperties = groupInfo;
  if (everyone?.length) {
    const names = everyone.map(({ name }) => name);
    groupProperties = { ...groupInfo, id: joinIds(everyone), title: names.join('、') };
  }
  sensorTrack.click('select_role_click', {
    content_info: { content: joinIds(trackedRoles) },
    group_info: groupProperties,
    event_info: { current_page_name: trackPageName },
  });
}

const joinIds = (roles: readonly { id: string }[]): string => roles.map(({ id }) => id).join(',');
