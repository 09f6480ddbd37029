/*
 * Renders rows that each sit in their own RowGuard, one of them with a record that makes it throw.
 */
import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { RowGuard } from '@/ui/kit';

function Name({ of }: { of: { name?: string } }) {
  return <Text>{of.name!.toUpperCase()}</Text>;
}
const rows = (...names: { name?: string }[]) => (
  <>
    {names.map((of, index) => (
      <RowGuard key={index} of={of}>
        <Name of={of} />
      </RowGuard>
    ))}
  </>
);

test('a row that crashes doesn’t affect the others, and recovers with another record', () => {
  const report = jest.spyOn(console, 'error').mockImplementation();
  render(rows({ name: 'ann' }, {}));
  screen.getByText('ANN');
  screen.getByText('Something went wrong');
  // The keys are indexes, so the second guard stays mounted and has to recover because its record
  // changed.
  screen.rerender(rows({ name: 'ann' }, { name: 'bob' }));
  screen.getByText('BOB');
  expect(screen.queryByText('Something went wrong')).toBeNull();
  report.mockRestore();
});
