import type { FACILITIES } from '@/src/ui/icons/glyphs';
import { Icon } from '@/src/ui/icons/Icon';

type Props = { name: keyof typeof FACILITIES; color: string; size?: number };

export const FacilityIcon = (props: Props) => <Icon {...props} />;
