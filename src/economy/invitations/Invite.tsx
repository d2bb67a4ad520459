import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { MID_AUTUMN_CAMPAIGN_KEY, useLimitedCheckin } from '@/core/campaigns';
import { LoadingState, Navbar, PageTopGradient } from '@/ui/kit';
import { FreeMidAutumnCard } from '../campaign/FreeMidAutumnCard';
import { CheckInBlock } from '../check-in/CheckInBlock';
import { useCheckIn } from '../check-in/useCheckIn';
import { IncentivePanel } from './IncentivePanel';
import { InvitationPanel } from './InvitationPanel';
import { InviteCodeSheet } from './InviteCodeSheet';
import { useInviteCodeSheet } from './useInviteCodeSheet';

/**
 * The max time that the screen waits for the first responses before it shows the panels. Without
 * this delay, panels would move when responses arrive.
 */
const LOADING_TIMEOUT_MS = 2000;

/** The screen with all ways to get free Pirra: check-ins, invitations and posts about the app. */
export function Invite() {
  const { t } = useTranslation();
  const { isCampaignVisible, isLoading } = useLimitedCheckin({
    campaignKey: MID_AUTUMN_CAMPAIGN_KEY,
  });
  const checkIn = useCheckIn();
  const codeClaim = useInviteCodeSheet();
  const gap = isCampaignVisible ? 'mt-2.5' : 'mt-5';

  // Once this is true, it stays true. Otherwise the panels would disappear while the app repeats a
  // failed request.
  const [areFirstRequestsOver, setAreFirstRequestsOver] = useState(false);
  if (!areFirstRequestsOver && !isLoading && checkIn.isFetched) setAreFirstRequestsOver(true);
  useEffect(() => {
    const timer = setTimeout(() => setAreFirstRequestsOver(true), LOADING_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, []);

  return (
    <View className="flex-1 bg-background">
      <ScrollView contentContainerClassName="grow">
        <PageTopGradient />
        <Navbar transparent title={t('免费领Pirra')} />
        {areFirstRequestsOver ? (
          <View className="px-4 pb-8">
            <CheckInBlock checkIn={checkIn} />
            <FreeMidAutumnCard />
            <InvitationPanel className={gap} onEnterCode={codeClaim.open} />
            <IncentivePanel className={gap} />
          </View>
        ) : (
          <LoadingState />
        )}
      </ScrollView>
      <InviteCodeSheet claim={codeClaim} />
    </View>
  );
}
