import { expect, it } from 'vitest'
import { settings } from '@/settings'
import { createPosters } from './posters'

const queryOf = (link: string) => Object.fromEntries(new URLSearchParams(link.split('?')[1]))

it('names the promoter in the link, whatever the name holds', () => {
  const nickname = '周&promoterId=1#=100% 衡+'
  const posters = createPosters({ userId: 1001, nickname }, 'companyUser')
  expect(posters.map(({ content }) => content.split('?')[0])).toEqual(
    ['register', 'trial-register', 'repair-register'].map(page => `${settings.websiteUrl}/#/${page}`),
  )
  for (const { content, promoteMan } of posters) {
    expect(queryOf(content)).toEqual({ promoterId: '1001', promoterName: nickname, promoteTerminal: '2' })
    expect(promoteMan).toBe(nickname)
  }
})

it('tells operators apart, and calls a nameless promoter by phone number', () => {
  const [poster] = createPosters({ userId: 9003, phoneNum: '13800000003' }, 'admin')
  expect(queryOf(poster!.content)).toMatchObject({ promoterName: '', promoteTerminal: '1' })
  expect(poster!.promoteMan).toBe('13800000003')
})
