import { useTranslation } from 'react-i18next';
import { openWebView, type LegalPage } from '@/ui/kit/shared/webPages';
import { ThemedText } from '@/ui/kit/ThemedText';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';

function LegalPageLink({ page, text }: { page: LegalPage; text: string }) {
  const open = () => openWebView(page);
  const name = text.trim();
  // Underline only the name of the page, not the spaces before and after it.
  const [before, after] = text.split(name);
  return (
    <>
      {before}
      <ThemedText
        type="comment"
        accessibilityRole="link"
        className="font-medium underline"
        style={LINK_LINE_STYLE}
        onPress={open}
        // Make the link accessible by keyboard. The component's type lacks these props, but
        // TypeScript accepts them in a spread object.
        {...{ tabIndex: 0, onKeyDown: ({ key }: { key: string }) => key === 'Enter' && open() }}
      >
        {name.replaceAll(' ', NON_BREAKING_SPACE)}
      </ThemedText>
      {after}
    </>
  );
}

const NON_BREAKING_SPACE = '\u00a0';

/** Makes the links tall enough to press. */
const LINK_LINE_STYLE = { lineHeight: scaleFontSizeInBrowsers(28) };

/**
 * The sentence which says that users accept the agreement by signing in. The translations of the
 * links contain the spaces around the links.
 */
export function SignInAgreement() {
  const { t } = useTranslation();
  return (
    <ThemedText type="comment" className="text-center text-text/75" style={LINK_LINE_STYLE}>
      {t('我已阅读并同意')}
      <LegalPageLink page="agreement" text={t('《用户协议》')} />
      {t('和')}
      <LegalPageLink page="privacy" text={t('《隐私政策》')} />
    </ThemedText>
  );
}
