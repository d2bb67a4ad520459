import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import {
  MID_AUTUMN_CAMPAIGN_KEY,
  prefetchLimitedCheckinCampaigns,
  useLimitedCheckin,
} from '@/core/campaigns';
import { isWeb } from '@/platform/device';
import { Arrow } from '@/ui/icons';
import { Button, useAppWidth } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';

const campaignImage = require('../../../assets/economy/campaign/mid-autumn-card-bg.png') as number;
const starImage = require('../../../assets/economy/check-in/check-star.png') as number;

const DISPLAY_FONT = isWeb ? 'JingNanBoBo, System' : 'JingNanBoBo';
const GRADIENT_COLORS = ['#FF9FBC', '#F2588C'] as const;

/**
 * The background of the banner during a campaign. The image is mirrored, so that the rabbit in the
 * image does not cover the text.
 */
const CampaignBannerBackground = () => (
  <Image
    source={campaignImage}
    accessibilityLabel=""
    contentPosition="bottom"
    // The image's main colour, shown while the image loads.
    style={[StyleSheet.absoluteFill, { backgroundColor: '#FEE5C0', transform: [{ scaleX: -1 }] }]}
  />
);

const DefaultBannerBackground = () => (
  <>
    <LinearGradient
      colors={GRADIENT_COLORS}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={StyleSheet.absoluteFill}
    />
    <Image
      source={starImage}
      accessibilityLabel=""
      style={{ position: 'absolute', right: 12, top: -8, width: 100, height: 90 }}
    />
  </>
);

/** A banner that opens the screen with ways to earn free Pirra, the in-app currency. */
export function RewardBanner() {
  const { t } = useTranslation();
  const width = useAppWidth();
  const { isCampaignVisible } = useLimitedCheckin({ campaignKey: MID_AUTUMN_CAMPAIGN_KEY });
  const [title, note] = isCampaignVisible
    ? [t('中秋打卡拿好礼！'), t('解锁限定气泡框，领取 Pirra 币')]
    : [t('free-enter-title'), t('free-enter-description')];

  return (
    <Button
      accessibilityLabel={`${title} ${note}`}
      className="w-full justify-start rounded-[20px] px-[18px] py-2"
      style={{ minHeight: width * (isCampaignVisible ? 0.22 : 0.185) }}
      onPress={() => {
        void prefetchLimitedCheckinCampaigns();
        router.navigate('/more/invite');
      }}
    >
      {isCampaignVisible ? <CampaignBannerBackground /> : <DefaultBannerBackground />}
      <View className="flex-1">
        {/* Make the title wider than the text below it, because only the title may overlap the image. */}
        <FittedText
          minimumFontScale={0.65}
          className={
            isCampaignVisible
              ? 'max-w-[85%] text-[18px] leading-[26px] text-[#8B5F50]'
              : 'max-w-[68%] text-[18px] leading-[26px] text-white'
          }
          style={{ fontFamily: DISPLAY_FONT }}
        >
          {title}
        </FittedText>
        <Text
          className={
            isCampaignVisible
              ? 'max-w-[66%] text-[12px] leading-4 text-[#8B5F50]'
              : 'max-w-[66%] text-[12px] leading-4 text-white'
          }
        >
          {note}
        </Text>
      </View>
      {isCampaignVisible ? (
        <View className="ml-auto">
          <Arrow size={20} color="#8B5F50" />
        </View>
      ) : null}
    </Button>
  );
}
