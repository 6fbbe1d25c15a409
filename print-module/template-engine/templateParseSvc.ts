/*
 * Puts bills and labels into the queue that firmware upgrades use too, so one job ends before the
 * next begins. A job that fails rejects for its own caller alone, and the next still runs.
 */
import {sleep} from '../engine/util'
import {_parseXml} from '../engine/xml'
import {printXml} from './bill'
import {printTagXml} from './tag'
import {TemplateCommandSvc} from './templateCommandSvc'
import type {TemplateCommunicateSvc} from './templateCommunicateSvc'
import {inPrinterTurn} from './turns'

/** Renders templates and prints them. */
export const TemplateParseSvc = {
  _parseXml,
  printXml: (...bill: Parameters<typeof printXml>) => inPrinterTurn(() => printXml(...bill)),
  printTagXml: (...labels: Parameters<typeof printTagXml>) => inPrinterTurn(() => printTagXml(...labels)),

  async printTest(text: string, transport: TemplateCommunicateSvc) {
    const {esc} = TemplateCommandSvc
    await sleep(3000)
    // Awaited one by one: the printer has to be initialised before the text arrives.
    for (const command of [esc.printInit(), esc.printNewLine(), esc.text(text)]) await transport.write(command)
  },
}
