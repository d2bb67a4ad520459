import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { cn } from '@/core/app';
import { MID_AUTUMN_CAMPAIGN_KEY, useLimitedCheckin } from '@/core/campaigns';
import { LoadingState, Navbar, PageTopGradient } from '@/ui/kit';
import { FreeMidAutumnCard } from '../campaign/FreeMidAutumnCard';
import { CheckInBlock } from '../check-in/CheckInBlock';
import { useCheckIn } from '../check-in/useCheckIn';
import { SocialPostRewardPanel } from './SocialPostRewardPanel';
import { InvitationPanel } from './InvitationPanel';
import { InviteCodeSheet } from './InviteCodeSheet';
import { useInviteCodeSheet } from './useInviteCodeSheet';

/**
 * The maximum time that the screen waits for the first responses before it shows the panels.
 * Without this delay, panels would move when responses arrive.
 */
const FIRST_LOAD_TIMEOUT_MS = 2000;

/**
 * Returns whether the screen can show its panels: the first requests have ended, or have taken too
 * long. Never becomes false again, so that later requests do not hide the panels.
 */
function useIsFirstLoadDone(isLoading: boolean): boolean {
  const [isDone, setIsDone] = useState(false);
  // Change the state while rendering, not in an effect. Otherwise, the loading indicator would
  // flash even if all data is cached.
  if (!isDone && !isLoading) setIsDone(true);
  useEffect(() => {
    const timer = setTimeout(() => setIsDone(true), FIRST_LOAD_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, []);
  return isDone;
}

/**
 * The screen with all ways to get free Pirra (the app's currency): check-ins, invitations and posts
 * about the app.
 */
export function Invite() {
  const { t } = useTranslation();
  const { isCampaignVisible, isLoading } = useLimitedCheckin({
    campaignKey: MID_AUTUMN_CAMPAIGN_KEY,
  });
  const checkIn = useCheckIn();
  const codeClaim = useInviteCodeSheet();
  const isFirstLoadDone = useIsFirstLoadDone(isLoading || checkIn.status === 'loading');

  return (
    <View className="flex-1 bg-background">
      <ScrollView contentContainerClassName="grow">
        <PageTopGradient />
        <Navbar transparent title={t('免费领Pirra')} />
        {isFirstLoadDone ? (
          // The campaign adds a card to the screen, so reduce the gap between the panels.
          <View className={cn('px-4 pb-8', isCampaignVisible ? 'gap-2.5' : 'gap-5')}>
            <CheckInBlock checkIn={checkIn} />
            <FreeMidAutumnCard />
            <InvitationPanel onEnterCode={codeClaim.open} />
            <SocialPostRewardPanel />
          </View>
        ) : (
          <LoadingState />
        )}
      </ScrollView>
      <InviteCodeSheet claim={codeClaim} />
    </View>
  );
}
