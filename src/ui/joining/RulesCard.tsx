/*
 * Shows the rules above a switch that reports acceptance. It keeps no state of its own: the value
 * comes in from the form and each change goes back through onChange.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Row, Switch, Txt } from '../kit';
import { radius, useTheme } from '../kit/look/theme';

interface RulesCardProps {
  rules: string;
  /**
   * Where a form has rules, isComplete demands true here before the request can be sent, so this
   * must mirror the kept form.
   */
  hasAccepted: boolean;
  onChange: (hasAccepted: boolean) => void;
}

/** A community's rules, and the switch to accept them. */
export function RulesCard({ rules, hasAccepted, onChange }: RulesCardProps) {
  const theme = useTheme();
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      <View style={styles.texts}>
        <Txt w="bold" accessibilityRole="header">
          {t('chat.joinform.communityRulesId')}
        </Txt>
        <Txt dim={2} textFlow="content">
          {rules}
        </Txt>
      </View>
      <Row
        title={t('joinform.iHaveReadTheRulesAndAgreeId')}
        right={<Switch value={hasAccepted} onValueChange={onChange} />}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: radius.l, overflow: 'hidden' },
  texts: { gap: 6, paddingHorizontal: 16, paddingTop: 14 },
});
