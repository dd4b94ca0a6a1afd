import type { Settings } from '@/core/document/document';
import { NOTICE_KINDS } from '@/core/notices/notices';
import type { I18n } from '@/core/text/i18n';
import { permissions } from '@/src/state/permissions';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { NOTICE_PLANS, PLANNED_KINDS } from './plans';
import { scheduleNotices } from './schedule';
import { useSync } from './use-sync';

/** Keeps the phone's notices as they are planned at each moment. The adhans have a sync of their own. */
export const NoticesSync = () => PLANNED_KINDS.map((kind) => <KindSync key={kind} kind={kind} />);

function KindSync({ kind }: { kind: (typeof PLANNED_KINDS)[number] }) {
  const i18n = useI18n();
  const notificationsOn = permissions.use(({ notifications }) => notifications);
  const records = person.use();
  const planAt = (now: Date, chosen: Settings, texts: I18n) =>
    notificationsOn === null
      ? null
      : NOTICE_PLANS[kind]({ settings: chosen, now, i18n: texts, notificationsOn, records });

  // Planning is cheap, and asking the phone is not: it is asked only when the plan has changed.
  const planned = useView(planAt, [kind, notificationsOn, records]);
  useSync(`${NOTICE_KINDS[kind].prefix}-notices`, planned, i18n, () =>
    scheduleNotices(kind, (now) => planAt(now, settings.read(), i18n) ?? [], i18n),
  );
  return null;
}
