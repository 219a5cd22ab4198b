import { back, go, state, table } from '../rows'

/** Writing a new share card. */
export const H46 = table(() => ({
  controls: [
    back(0, 'close', '关闭', [8, 54, 44, 44]),
    go(1, 'next', 'H47', { text: '下一步' }, [308, 54, 66, 44]),
    state(2, 'paste', '粘贴', [321, 205.67, 44, 44], { context: '日文' }),
    state(3, 'help', '怎么改读音', [337, 256.67, 44, 44], {
      tip: '读音是自动标的。不对的话，把那个词写成假名。',
    }),
    state(4, 'proverb', { text: '谚语' }, [16, 604.16, 70, 44], {
      context: '出处',
      aria: { pressed: true },
    }),
    state(5, 'own', { text: '自己写的' }, [94, 604.16, 78, 44], { context: '出处' }),
    state(6, 'work', { text: '书、剧、歌……' }, [180, 604.16, 117, 44], { context: '出处' }),
  ],
  texts: { placeholders: ['粘贴或输入，一两句'] },
}))
