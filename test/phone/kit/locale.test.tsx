/*
 * Counts how often a memoised reader of the locale context is drawn while its provider renders
 * three times.
 */
import { render } from '@testing-library/react-native';
import { memo } from 'react';
import { LocaleProvider, useLocaleContext } from '../../../src/web/useLocale';

test('content renders again only when the text direction changes', () => {
  const drawn: string[] = [];
  const Row = memo(function Row() {
    drawn.push(useLocaleContext().direction);
    return null;
  });
  // One element is reused, so React skips Row unless the context value changes; the equal second
  // render must not draw it.
  const row = <Row />;
  const { rerender } = render(
    <LocaleProvider direction="rtl" locale="ar">
      {row}
    </LocaleProvider>,
  );
  rerender(
    <LocaleProvider direction="rtl" locale="ar">
      {row}
    </LocaleProvider>,
  );
  rerender(
    <LocaleProvider direction="ltr" locale="en">
      {row}
    </LocaleProvider>,
  );
  expect(drawn).toEqual(['rtl', 'ltr']);
});
