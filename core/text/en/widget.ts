export const widget = {
  'widget.fast': 'Ramadan fast · iftar at {time}',
  'widget.notice.began': 'Began at {time}',
  'widget.notice.now': '{prayer} · {now}',
  'widget.notice.text': '{prayer} begins at {time}',
  'widget.openApp': 'Open Velmo to set your city',
  'widget.tasbih.next': 'Next · after {prayer}, {time}',
  'widget.tasbih.off': 'At the Full level, the rings come after each prayer',
  'widget.tasbih.rest': 'The rings come after each prayer',
} as const;
