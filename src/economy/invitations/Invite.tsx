import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { MID_AUTUMN_KEY, useLimitedCheckin } from '@/core/campaigns';
import { Blush, LoadingState, Navbar } from '@/ui/kit';
import { FreeMidAutumnCard } from '../campaign/FreeMidAutumnCard';
import { CheckInBlock } from '../check-in/CheckInBlock';
import { useCheckIn } from '../check-in/useCheckIn';
import { IncentivePanel } from './IncentivePanel';
import { InvitationPanel } from './InvitationPanel';
import { InviteCodeSheet } from './InviteCodeSheet';
import { useCodeClaim } from './useCodeClaim';

/** How long the page waits for what would push the rest down if it came late. */
const PATIENCE = 2000;

/** All ways to Pirra that cost nothing. */
export function Invite() {
  const { t } = useTranslation();
  const { isCampaignVisible, isLoading } = useLimitedCheckin({ campaignKey: MID_AUTUMN_KEY });
  const checkIn = useCheckIn();
  const claim = useCodeClaim();
  const gap = isCampaignVisible ? 'mt-2.5' : 'mt-5';

  // What stands here asks anew after a failure, and must not make way for that.
  const [isOpen, setIsOpen] = useState(false);
  if (!isOpen && !isLoading && checkIn.isAnswered) setIsOpen(true);
  useEffect(() => {
    const timer = setTimeout(setIsOpen, PATIENCE, true);
    return () => clearTimeout(timer);
  }, []);

  return (
    <View className="flex-1 bg-background">
      <ScrollView contentContainerClassName="grow">
        <Blush />
        <Navbar transparent title={t('免费领Pirra')} />
        {isOpen ? (
          <View className="px-4 pb-8">
            <CheckInBlock checkIn={checkIn} />
            <FreeMidAutumnCard />
            <InvitationPanel className={gap} onEnterCode={claim.open} />
            <IncentivePanel className={gap} />
          </View>
        ) : (
          <LoadingState />
        )}
      </ScrollView>
      <InviteCodeSheet claim={claim} />
    </View>
  );
}
