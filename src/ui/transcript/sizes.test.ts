import { expect, it, vi } from 'vitest'
import { palette } from '@/design/tokens'
import {
  fitSentenceSize,
  jpStepLabel,
  kanjiReadColor,
  sentenceKanji,
  shrinkToFit,
  sliderToStep,
} from './sizes'

vi.mock('react-native', () => ({ useColorScheme: () => null }))

it.each([
  [24, 30, 300, 24],
  [24, 60, 300, 17],
  [24, 40, 300, 21.5],
  [24, 0, 300, 24],
])(
  'fits a sentence of size %i with %i characters into width %i with size %f',
  (size, letters, width, expected) => {
    expect(fitSentenceSize(size, letters, width)).toBe(expected)
  },
)

it.each([
  [20, 300, 200, 16],
  [15.5, 400, 100, 15],
  [15, 900, 100, 15],
  [20, 200, 200, 20],
])('shrinks size %f at a height of %i to fit %i', (size, height, allowed, expected) => {
  expect(shrinkToFit(size, height, allowed)).toBe(expected)
})

it('makes the written form smaller than the reading', () => {
  expect(sentenceKanji(24)).toEqual({ size: 19, slot: 22 })
})

it('names the size steps, and maps them to the slider', () => {
  expect([0, 2, 4].map(jpStepLabel)).toEqual(['比系统小 2 档', '和系统一样', '比系统大 2 档'])
  expect([-1, 0.6, 1.2].map(sliderToStep)).toEqual([0, 2, 4])
})

it.each([
  [-5, '#8C8F94'],
  [35, '#A0A3A7'],
  [70, '#B4B6BA'],
  [120, '#ECECEC'],
])('at brightness %i, kanji that have been read are %s', (brightness, color) => {
  expect(kanjiReadColor(palette.dark, brightness)).toBe(color)
})
