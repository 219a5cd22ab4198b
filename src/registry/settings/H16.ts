import { back, state, tabBar, table } from '../rows'

/** The storage page. */
export const H16 = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    state(1, 'deleteAudio.help', '删了什么', [140, 413, 44, 44], {
      tip: '文稿和收藏的句子都留着。',
    }),
    state(2, 'deleteAudio', '听完删音频', [306, 413, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
    state(3, 'cap.2', { text: '2 GB' }, [154.4, 478, 44.8, 44], {
      context: '存储上限',
      aria: { checked: false, role: 'radio' },
    }),
    state(4, 'cap.5', { text: '5 GB' }, [201.2, 478, 44.8, 44], {
      context: '存储上限',
      aria: { checked: true, role: 'radio' },
    }),
    state(5, 'cap.10', { text: '10 GB' }, [248, 478, 52, 44], {
      context: '存储上限',
      aria: { checked: false, role: 'radio' },
    }),
    state(6, 'cap.20', { text: '20 GB' }, [302, 478, 52, 44], {
      context: '存储上限',
      aria: { checked: false, role: 'radio' },
    }),
    ...tabBar(7, 'today'),
  ],
}))
