import type { OutsideAssistant, Repairer } from '@/common/api'
import { engineerTypes } from '@/common/constant'
import { fromLines, toLines, type FormLine } from '@/components/form/formLines'

/** Somebody from outside the platform, as the form holds him, with whatever the backend knows him by. */
interface Outsider extends Omit<Repairer, 'repUserType'> {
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
  const typeName = ([type]: readonly number[] = []) =>
    engineerTypes.find(({ value }) => value === type)?.text ?? ''
  return {
    inside: people.filter(({ userId }) => userId),
    outside: toLines(
      people
        .filter(({ userId }) => !userId)
        .map(({ repUserType, ...person }) => ({
          ...person,
          helperName: person.nickname ?? '',
          phone: person.phone ?? '',
          repUserTypeName: typeName(repUserType),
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
