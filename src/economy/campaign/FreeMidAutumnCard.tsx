/*
 * Loads the campaign and combines its background, title, progress, check-in button and two modals
 * into one card. `getCampaignCardContent` turns the campaign into what the card displays, and
 * `useCampaignCheckin` supplies the action of the button. `useUnlockedChatBubbleModal` holds the
 * state of the modal for the chat bubble, while the card itself only remembers whether the rules
 * are open.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import {
  MID_AUTUMN_CAMPAIGN_KEY,
  useLimitedCheckin,
  type LimitedCheckinCampaign,
} from '@/core/campaigns';
import { Button, ThemedActivityIndicator } from '@/ui/kit';
import { CampaignTitle } from './CampaignTitle';
import { CampaignProgress } from './CampaignProgress';
import { FreeMidAutumnHelpModal } from './FreeMidAutumnHelpModal';
import { MidAutumnBubbleModal } from './MidAutumnBubbleModal';
import { getCampaignCardContent, type CampaignCardContent } from './getCampaignCardContent';
import { useCampaignCheckin } from './useCampaignCheckin';
import { useUnlockedChatBubbleModal } from './useUnlockedChatBubbleModal';

const backgroundImage =
  require('../../../assets/economy/campaign/mid-autumn-card-bg.png') as number;

/**
 * The campaign's dates, as shown in the rules in all languages. This text does not control the
 * campaign: the server decides when users can check in.
 */
const CAMPAIGN_TIME_RANGE = '2026/9/23 00:00:00 至 2026/9/28 23:59:59';

/**
 * Shows the Mid-Autumn campaign, in which users check in to get free Pirra (the app's currency).
 * Shows nothing if the server returns no such campaign.
 */
export function FreeMidAutumnCard() {
  const { campaign } = useLimitedCheckin({ campaignKey: MID_AUTUMN_CAMPAIGN_KEY });
  // The card is a component of its own because its hooks need a campaign, and React does not allow
  // hooks to be called after a conditional return.
  return campaign ? <MidAutumnCampaignCard campaign={campaign} /> : null;
}

function MidAutumnCampaignCard({ campaign }: { campaign: LimitedCheckinCampaign }) {
  const [isHelpOpen, setIsHelpOpen] = useState(false);
  // Must come before `useCampaignCheckin`, which takes `bubble.offer` as an argument. The modal
  // below reads its state from the same object.
  const bubble = useUnlockedChatBubbleModal();
  // Computed on each render instead of being kept in state, so the progress, the button and the
  // table of rewards all follow the campaign that was passed in last.
  const content = getCampaignCardContent(campaign);
  const { isBusy, handleCheckin } = useCampaignCheckin(campaign, bubble.offer);

  // The background comes first, because later siblings are drawn over it. Both modals stay mounted
  // and are opened and closed through `visible`.
  return (
    <View className="h-[166px] overflow-hidden rounded-[40px] bg-[#FEE5C0]">
      <Image
        source={backgroundImage}
        accessibilityLabel=""
        contentFit="cover"
        style={StyleSheet.absoluteFill}
      />
      <CampaignTitle onPressHelp={() => setIsHelpOpen(true)} />
      <CampaignProgress content={content} />
      <CampaignCheckInButton
        content={content}
        isBusy={isBusy}
        onPress={() => void handleCheckin()}
      />
      <FreeMidAutumnHelpModal
        visible={isHelpOpen}
        timeRange={CAMPAIGN_TIME_RANGE}
        rewards={content.rewards}
        totalRewardDays={content.total}
        onClose={() => setIsHelpOpen(false)}
      />
      <MidAutumnBubbleModal
        visible={bubble.isOpen}
        isApplying={bubble.isApplying}
        onClose={bubble.close}
        // This button only closes the modal, because the check-in has already given the bubble to
        // the user.
        onClaim={bubble.close}
        onClaimAndApply={() => void bubble.handleApplyUnlockedBubble()}
      />
    </View>
  );
}

interface CampaignCheckInButtonProps {
  content: CampaignCardContent;
  /**
   * Blocks further presses and replaces the text of the button with a spinner.
   */
  isBusy: boolean;
  onPress: () => void;
}

function CampaignCheckInButton({ content, isBusy, onPress }: CampaignCheckInButtonProps) {
  const { t } = useTranslation();
  // `isDisabled` and `isDimmed` are independent: the first blocks presses, the second only lays a
  // translucent white layer over the button. A busy button is therefore blocked without being
  // dimmed by `isBusy`. The accessibility label does not depend on `isBusy`, so the button keeps
  // its name for screen readers while the spinner is visible.
  const { isDisabled, isDimmed, buttonText } = content;
  return (
    <Button
      accessibilityLabel={t(buttonText)}
      disabled={isDisabled || isBusy}
      hitSlop={4}
      className="touch-target absolute bottom-3.5 right-5 h-9 min-w-[88px] overflow-visible rounded-[18px] bg-[#FDC45B] px-[22px]"
      onPress={onPress}
    >
      {isBusy ? (
        <ThemedActivityIndicator size="small" color="#FFFFFF" />
      ) : (
        <Text
          allowFontScaling={false}
          className="[font-size:14px] font-bold [line-height:20px] text-white"
        >
          {t(buttonText)}
        </Text>
      )}
      {isDimmed ? <View className="absolute inset-0 rounded-[18px] bg-white/30" /> : null}
    </Button>
  );
}
