import { useTranslation } from 'react-i18next';
import { openWebView, type WebPage } from '@/ui/kit/shared/webPages';
import { ThemedText } from '@/ui/kit/ThemedText';
import { textSize } from '@/ui/theme/textSize';

function PageLink({ page, text }: { page: WebPage; text: string }) {
  const open = () => openWebView(page);
  const name = text.trim();
  // The blanks around the name belong to the sentence, and are not underlined.
  const [before, after] = text.split(name);
  return (
    <>
      {before}
      <ThemedText
        type="comment"
        accessibilityRole="link"
        className="font-medium underline"
        style={LINE}
        onPress={open}
        // A text within another one is no stop for who goes by keyboard, unless it says so.
        {...{ tabIndex: 0, onKeyDown: ({ key }: { key: string }) => key === 'Enter' && open() }}
      >
        {name.replaceAll(' ', UNBROKEN_BLANK)}
      </ThemedText>
      {after}
    </>
  );
}

const UNBROKEN_BLANK = '\u00a0';

/** As high as a finger needs it. */
const LINE = { lineHeight: textSize(28) };

/** What a sign-in agrees to: one sentence, whose pieces bring the blanks between them. */
export function Agreement() {
  const { t } = useTranslation();
  return (
    <ThemedText type="comment" className="text-center text-text/75" style={LINE}>
      {t('我已阅读并同意')}
      <PageLink page="agreement" text={t('《用户协议》')} />
      {t('和')}
      <PageLink page="privacy" text={t('《隐私政策》')} />
    </ThemedText>
  );
}
