import { useEffect } from 'react';
import { AccessibilityInfo, Platform, StyleSheet, View } from 'react-native';
import { Txt, type TxtProps } from '../kit';

interface AnnouncedProps extends Omit<TxtProps, 'children'> {
  children: string | null;
}

/** A text that comes and goes, and that screen readers say as it comes. */
export function Announced({ children, ...rest }: AnnouncedProps) {
  useEffect(() => {
    // iOS has no regions that speak up by themselves.
    if (children && Platform.OS === 'ios') AccessibilityInfo.announceForAccessibility(children);
  }, [children]);
  return (
    // It stays when it is empty: only a region that was there before is heard.
    <View accessibilityLiveRegion="polite" style={!children && styles.empty}>
      {children ? <Txt {...rest}>{children}</Txt> : null}
    </View>
  );
}

const styles = StyleSheet.create({ empty: { position: 'absolute' } });
