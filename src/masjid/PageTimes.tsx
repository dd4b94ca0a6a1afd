import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { iqamahRuleAt } from '@/core/masjid/day';
import { type IqamahValue, iqValueOf } from '@/core/masjid/iqamah-edit';
import { iqamahWarner } from '@/core/masjid/iqamah-warnings';
import { followMasjidAgain, setIqamahRule } from '@/core/masjid/marks';
import type { PageTarget } from '@/core/masjid/page-target';
import { type MasjidPageView, type PageTimesRow, reportMail } from '@/core/masjid/page-view';
import { joinWithDots } from '@/core/masjid/times-text';
import type { FardPrayer } from '@/core/prayer/terms';
import { openLink } from '@/src/platform/links';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { Panel } from '@/src/ui/Panel';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { IqamahSheet } from './IqamahSheet';
import { Note } from './parts';
import { TimeSheet } from './TimeSheet';

type Props = { target: PageTarget; report: string; view: MasjidPageView };

/** Today's iqamahs. Those of the user's own masjid can be changed, and wrong ones of all reported. */
export function PageTimes({ target, report, view }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const mine = target.kind === 'default';
  const [prayer, setPrayer] = useState<FardPrayer>('fajr');
  const [sheet, setSheet] = useState<'time' | 'edit' | null>(null);
  const rule = useView((now, of) => iqamahRuleAt(now, of, prayer), [prayer]);
  const hasSource = settings.use(({ masjid }) => masjid.source !== null);
  const warn = useView((now, of, texts) => iqamahWarner(of, now, texts));
  const row = view.rows?.find((each) => each.prayer === prayer);
  const time = row ? `${row.clock} ${row.period}`.trim() : '';
  const name = i18n.prayer(prayer);
  const close = () => setSheet(null);

  const press = (pressed: PageTimesRow) => {
    setPrayer(pressed.prayer);
    setSheet(mine && !pressed.clock ? 'edit' : 'time');
  };
  const change = (value: IqamahValue | null) => {
    const before = settings.read();
    const saved = settings.update((now) => {
      const next = value ?? { mode: 'off' as const, minutes: now.masjid.iqamah[prayer].minutes };
      return setIqamahRule(now, prayer, next, new Date());
    });
    close();
    if (saved && hasSource && settings.read() !== before) toast(t('mtab.time.changed', { prayer: name }));
  };
  const follow = () => {
    close();
    if (settings.update((now) => followMasjidAgain(now, prayer))) toast(t('mtab.time.followed'));
  };
  const wrong = () => {
    close();
    const about = { name: target.name, id: report, prayer: name, time: time || '–' };
    void openLink(reportMail(t('mtab.time.wrong.subject', about), t('mtab.time.wrong.body', about)));
  };
  return (
    <>
      {view.rows ? (
        <Panel>
          {view.rows.map((each) => (
            <TimesRow key={each.prayer} row={each} onPress={() => press(each)} />
          ))}
        </Panel>
      ) : (
        <Note>{mine ? t('mtab.page.none') : `${t('mtab.page.none')} ${t('mtab.page.noneMine')}`}</Note>
      )}
      {!view.rows && mine && (
        <Button outlined icon="edit" label={t('masjid.changeTimes')} onPress={() => setSheet('edit')} />
      )}
      {view.rows?.some(({ clock }) => !clock) && <Note>{t('mtab.page.notReadHelp')}</Note>}
      <TimeSheet
        open={sheet === 'time'}
        prayer={name}
        time={time}
        sub={joinWithDots([target.name, row?.typed ? t('mtab.time.yours') : view.source?.text])}
        onClose={close}
        onWrong={wrong}
        onChange={mine ? () => setSheet('edit') : undefined}
        onFollow={mine && row?.typed && hasSource ? follow : undefined}
      />
      {mine && (
        <IqamahSheet
          open={sheet === 'edit'}
          prayer={prayer}
          value={iqValueOf(rule)}
          warn={warn}
          onClose={close}
          onDone={change}
        />
      )}
    </>
  );
}

const TimesRow = ({ row, onPress }: { row: PageTimesRow; onPress: () => void }) => {
  const { t } = useI18n();
  return (
    <Pressable
      role="button"
      aria-label={row.spoken}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && { backgroundColor: color.glassHighlight }]}
    >
      <View style={styles.name}>
        <Text style={text.smallName}>{row.label}</Text>
        {row.unused && <Text style={text.help}>{t('mtab.page.notUsedToday')}</Text>}
      </View>
      {row.typed && <Text style={styles.typed}>{t('mtab.page.yours')}</Text>}
      {row.clock ? (
        <Text style={[text.figure, row.unused && { opacity: 0.45 }]}>
          {row.clock}
          {row.period !== '' && <Text style={styles.period}>{` ${row.period}`}</Text>}
        </Text>
      ) : (
        <Text style={text.help}>{row.missing}</Text>
      )}
    </Pressable>
  );
};

const styles = StyleSheet.create({
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 10,
    paddingHorizontal: 18,
  },
  name: { flex: 1 },
  typed: { ...text.label, color: color.gold },
  period: text.fine,
});
