import type { OutsideAssistant, Repairer } from '@/common/api'
import { engineerTypes } from '@/common/constant'
import { fromLines, toLines, type FormLine } from '@/components/form/formLines'

/** Somebody from outside the platform, as the form holds him. */
interface Outsider {
  helperName: string
  phone: string
  repUserTypeName: string
}

/** Who helps with a repair: repairmen of the platform, and people from outside. */
export interface Assistants {
  inside: Repairer[]
  outside: FormLine<Outsider>[]
}

export const createOutsider = (): Outsider => ({ helperName: '', phone: '', repUserTypeName: '' })

/** The assistants that an order has already. */
export function readAssistants(people: readonly Repairer[] = []): Assistants {
  const typeOf = ({ repUserType }: Repairer) =>
    engineerTypes.find(({ value }) => value === Number(repUserType?.[0]))?.text ?? ''
  return {
    inside: people.filter(({ userId }) => userId),
    outside: toLines(
      people
        .filter(({ userId }) => !userId)
        .map(person => ({
          helperName: person.nickname ?? '',
          phone: person.phone ?? '',
          repUserTypeName: typeOf(person),
        })),
    ),
  }
}

export const insideIds = ({ inside }: Assistants) => inside.map(({ userId }) => userId!)

export const outsiders = ({ outside }: Assistants): OutsideAssistant[] =>
  fromLines(outside).map(person => ({
    ...person,
    repUserType: engineerTypes
      .filter(({ text }) => text === person.repUserTypeName)
      .map(({ value }) => value),
  }))
